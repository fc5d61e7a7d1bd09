import type { CloudItem } from '../../../../common/records/cloud'
import type { FileRecord } from '../../../../common/records/remix'
import { durationFromIndexJson } from '../../../library/material/cloud-item'

/** What a slot of the form holds. */
export interface SlotAsset {
  /** Of the cloud file. Below 0 for a picture that the AI tools made and that is no file of the drive. */
  id: number
  name: string
  coverUrl: string
  url: string
  fileFormat: number
  /** 0 when unknown. */
  durationSec: number
  fileSize: number
  extension: string
}

/** What the backend files under each kind of a task's own files. */
export const FILE_FORMAT = { video: 10, image: 20, audio: 30 } as const

const extensionOf = (extension: string | undefined, name: string): string =>
  (extension || name.slice(name.lastIndexOf('.') + 1)).replace(/^\./, '').toLowerCase()

export function slotAssetOf(file: CloudItem | FileRecord, fileFormat: number): SlotAsset {
  const { id, name, url = '', coverUrl, spriteUrl, indexJson, fileSize = 0, extension } = file
  return {
    id,
    name,
    coverUrl: coverUrl || spriteUrl || url,
    url,
    fileFormat,
    durationSec: durationFromIndexJson({ indexJson }),
    fileSize,
    extension: extensionOf(extension, name),
  }
}

/** For the asset picker, which marks what the slot already holds. */
export const toCloudItem = ({ id, name, fileFormat, extension, fileSize, url, coverUrl }: SlotAsset): CloudItem => ({
  id,
  name,
  fileFormat,
  extension,
  fileSize,
  url,
  coverUrl,
  parentId: 0,
  uploadType: 1,
  folder: false,
  mimeType: '',
  spriteUrl: '',
  indexJson: '',
  createTime: '',
  updateTime: '',
})
