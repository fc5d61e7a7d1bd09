import type { MaterialPayload } from '../../../common/material'
import type { CloudItem } from '../../../common/records/cloud'
import { translate } from '../../i18n/translate'

/** Cloud upload type of video materials. */
export const VIDEO_UPLOAD_TYPE = 1

type Formatted = Pick<CloudItem, 'folder' | 'fileFormat'>
const isFormat =
  (first: number) =>
  (item: Formatted): boolean =>
    !item.folder && item.fileFormat !== undefined && item.fileFormat >= first && item.fileFormat < first + 10

export const isVideoFile = isFormat(10)
export const isImageFile = isFormat(20)
export const isAudioFile = isFormat(30)
export const isVideoOrAudioFile = (item: Formatted): boolean => isVideoFile(item) || isAudioFile(item)
export const isMediaFile = (item: Formatted): boolean => isVideoOrAudioFile(item) || isImageFile(item)

export function fileKindLabel(item: Formatted & Pick<CloudItem, 'extension'>): string {
  if (item.folder) return '文件夹'
  if (isVideoFile(item)) return '视频'
  if (isImageFile(item)) return '图片'
  return isAudioFile(item) ? '音频' : item.extension?.toUpperCase() || '文件'
}

/** Seconds; 0 when the sprite index gives none. */
export function durationFromIndexJson({ indexJson }: Pick<CloudItem, 'indexJson'>): number {
  try {
    const duration = indexJson ? JSON.parse(indexJson)?.duration : 0
    return typeof duration === 'number' ? duration : 0
  } catch {
    return 0
  }
}

export const itemCoverUrl = (item: Formatted & Pick<CloudItem, 'coverUrl' | 'spriteUrl' | 'url'>): string =>
  (item.coverUrl || item.spriteUrl || (isImageFile(item) && item.url) || '').trim()

/** A cloud file as the editors take it; nothing for folders and files without an address. */
export function cloudItemToMaterialPayload(item: CloudItem): MaterialPayload | undefined {
  const { spriteUrl, indexJson } = item
  if (item.folder || !item.url) return undefined
  return {
    kind: 'materials',
    id: String(item.id),
    name: item.name,
    meta: item.extension?.toUpperCase() || translate('common.video'),
    cover: item.coverUrl || spriteUrl || '',
    file: item.url,
    preview: spriteUrl ?? '',
    durationSec: Math.max(0, durationFromIndexJson(item)),
    ...(spriteUrl && { spriteUrl, spriteSheetUrls: [spriteUrl] }),
    ...(indexJson && { spriteIndexJson: indexJson }),
  }
}

/** A click of a double click. */
export const isMultiClick = (detail = 1): boolean => detail > 1
