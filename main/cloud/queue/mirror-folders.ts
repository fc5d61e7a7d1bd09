import path from 'node:path'
import { defaultError } from '../../../common/errors'
import type { CloudUploadType } from '../../../common/records/cloud'
import { createFolders, purgeItems } from '../drive/drive'
import type { CollectedFile } from './collect-files'

/** A file and the drive folder under which its own folders are to be made. */
export interface PlacedFile extends CollectedFile {
  uploadType: CloudUploadType
  parentId: number
}
export interface MirroredFile {
  path: string
  name: string
  uploadType: CloudUploadType
  parentId: number
  /** The first of the folders made for it. */
  batchRootFolderId?: number
}
export interface Mirrored {
  files: MirroredFile[]
  roots: { parentId: number; folderIds: number[] }[]
}

const nameOf = (folder: string) => (path.basename(folder) || folder).replace(/[\\/:]/g, '') || '文件夹'

/** Makes the folders that the files came with, parents first, once below each target. */
export async function mirrorFolders(files: PlacedFile[], folderSpace?: CloudUploadType): Promise<Mirrored> {
  const made = new Map<string, number>()
  /** The drive's folder for one of a file's folders; before the first of them the target itself. */
  const idOf = ({ parentId, folders }: PlacedFile, depth: number) =>
    depth < 0 ? parentId : made.get(`${parentId} ${folders[depth]}`)
  const roots = new Map<number, number[]>()
  try {
    for (let depth = 0; ; depth++) {
      const level = new Map<string, PlacedFile>()
      for (const file of files)
        if (file.folders.length > depth) level.set(`${file.parentId} ${file.folders[depth]}`, file)
      if (!level.size) break
      const wanted = [...level.values()].map((file) => ({
        uploadType: folderSpace ?? file.uploadType,
        parentId: idOf(file, depth - 1) ?? file.parentId,
        name: nameOf(file.folders[depth] ?? ''),
      }))
      const { items } = await createFolders(wanted)
      for (const [index, [key, { parentId }]] of [...level].entries()) {
        const id = items[index]?.id
        if (!id) throw defaultError('文件夹创建失败')
        made.set(key, id)
        if (depth === 0) roots.set(parentId, [...(roots.get(parentId) ?? []), id])
      }
    }
  } catch (failure) {
    const half = [...roots.values()].flat()
    if (half.length) await purgeItems(half).catch(() => undefined)
    throw failure
  }
  return {
    files: files.map((file) => ({
      path: file.path,
      name: file.name,
      uploadType: file.uploadType,
      parentId: idOf(file, file.folders.length - 1) ?? file.parentId,
      batchRootFolderId: file.folders.length ? idOf(file, 0) : undefined,
    })),
    roots: [...roots].map(([parentId, folderIds]) => ({ parentId, folderIds })),
  }
}
