import type { CloudUploadType } from '../../../common/records/cloud'
import { defaultError } from '../../../common/errors'
import { createFolders } from '../drive/drive'
import type { CollectedFile } from './collect-files'

/** A file and where it goes; its folders are to be made below `parentId`. */
export interface PlacedFile extends CollectedFile {
  uploadType: CloudUploadType
  parentId: number
}
export interface MirroredFile extends PlacedFile {
  /** The first of the folders made for it. */
  batchRootFolderId?: number
}
export interface Mirrored {
  files: MirroredFile[]
  rootFolders: { parentId: number; folderIds: number[] }[]
}

interface NewFolder {
  uploadType: CloudUploadType
  parentId: number
  path: string[]
}
const keyOf = (parentId: number, path: string[]) => JSON.stringify([parentId, ...path])

/** Makes the folders that the files came with, parents first, once below each target. */
export async function mirrorFolders(files: PlacedFile[], folderSpace?: CloudUploadType): Promise<Mirrored> {
  const made = new Map<string, number>()
  const wanted = new Map<string, NewFolder>()
  for (const { folders, parentId, uploadType } of files)
    for (let depth = 1; depth <= folders.length; depth++) {
      const path = folders.slice(0, depth)
      const key = keyOf(parentId, path)
      if (!wanted.has(key)) wanted.set(key, { uploadType: folderSpace ?? uploadType, parentId, path })
    }
  const deepest = Math.max(0, ...[...wanted.values()].map(({ path }) => path.length))
  for (let depth = 1; depth <= deepest; depth++) {
    const level = [...wanted].filter(([, { path }]) => path.length === depth)
    const items = level.map(([, { uploadType, parentId, path }]) => ({
      uploadType,
      parentId: made.get(keyOf(parentId, path.slice(0, -1))) ?? parentId,
      name: path.at(-1) ?? '',
    }))
    const created = (await createFolders(items)).items
    if (created.length !== level.length) throw defaultError('文件夹创建失败')
    for (const [index, [key]] of level.entries()) made.set(key, created[index]?.id ?? 0)
  }
}
