import type { CloudItem, FolderTree } from '../../common/records/cloud'
import type { FileRecord } from '../../common/records/remix'
import { extensionOf, fileFormat, mediaKind, mimeType } from '../base/media-types'
import type { Objects } from '../base/objects'
import type { DriveEntry } from '../base/state'
import type { Drive } from './drive'

const MOST_COVERS = 5

const addressOf = (objects: Objects, key: string | undefined) => (key ? objects.address(key) : '')

function coverOf(objects: Objects, { name, file }: DriveEntry): string {
  const image = mediaKind(fileFormat(name)) === 'image' ? file?.objectKey : undefined
  return addressOf(objects, file?.coverKey ?? file?.spriteKey ?? image)
}

/** Files of a folder and its subfolders; what tasks have put out is not the folder's own. */
function ownFiles(drive: Drive, folder: DriveEntry): DriveEntry[] {
  const content = drive.content(folder.id)
  const files = content.filter((entry) => !entry.folder).sort((a, b) => b.updateTime.localeCompare(a.updateTime))
  const folders = content.filter((entry) => entry.folder && !entry.businessKind)
  return [...files, ...folders.flatMap((child) => ownFiles(drive, child))]
}

function folderSummary(drive: Drive, objects: Objects, folder: DriveEntry): Partial<CloudItem> {
  const files = ownFiles(drive, folder)
  const covers = files
    .map((file) => ({ url: coverOf(objects, file), format: fileFormat(file.name) }))
    .filter(({ url }) => url)
    .slice(0, MOST_COVERS)
  return {
    childFileCount: files.length,
    childFolderCount: drive.folders(folder.id).length,
    previewCovers: covers.map(({ url }) => url),
    previewCoverFormats: covers.map(({ format }) => format),
    previewExtraCount: files.length - covers.length,
    ...(folder.businessKind && { businessKind: folder.businessKind, businessItemCount: files.length }),
  }
}

export function toItem(drive: Drive, objects: Objects, entry: DriveEntry): CloudItem {
  const { name, file } = entry
  const updateTime = entry.deleted?.at ?? entry.updateTime
  // Written out field by field: put together from parts, the entries of a large folder take several times as long.
  const item: CloudItem = {
    id: entry.id,
    name,
    folder: entry.folder,
    parentId: entry.parentId,
    uploadType: entry.uploadType,
    folderRole: entry.folderRole,
    status: 0,
    moderationStatus: 0,
    createTime: entry.createTime,
    updateTime,
    fileFormat: file ? fileFormat(name) : 0,
    fileSize: file?.size ?? 0,
    extension: file && extensionOf(name),
    mimeType: file && mimeType(name),
    url: file && addressOf(objects, file.objectKey),
    coverUrl: file && addressOf(objects, file.coverKey),
    spriteUrl: file && addressOf(objects, file.spriteKey),
    indexJson: file && (file.indexJson ?? ''),
  }
  return file ? item : { ...item, ...folderSummary(drive, objects, entry) }
}

/** A file as tasks and exports name it; nothing when it is gone. */
export function toFileRecord(objects: Objects, entry: DriveEntry | undefined): FileRecord | undefined {
  if (!entry?.file) return undefined
  const { id, name, file } = entry
  return {
    id,
    name,
    url: addressOf(objects, file.objectKey),
    coverUrl: addressOf(objects, file.coverKey),
    spriteUrl: addressOf(objects, file.spriteKey),
    indexJson: file.indexJson ?? '',
    fileSize: file.size,
    extension: extensionOf(name),
  }
}

/** The projects, each with the content root of one space and all folders below it. */
export function folderTree(drive: Drive, objects: Objects, uploadType: CloudItem['uploadType']): FolderTree {
  const branch = (folder: DriveEntry): CloudItem => ({
    ...toItem(drive, objects, folder),
    children: drive
      .folders(folder.id)
      .filter((child) => child.folderRole !== 2 || child.uploadType === uploadType)
      .map(branch),
  })
  return { folders: drive.folders(drive.catalogId).map(branch), sharedCatalogId: drive.catalogId }
}
