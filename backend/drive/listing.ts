import type { FileListing, FolderListing, MediaFilter, SortField } from '../../common/records/cloud'
import type { Input } from '../base/input'
import { fileFormat, mediaKind } from '../base/media-types'
import type { Objects } from '../base/objects'
import { badArgument } from '../base/refusal'
import type { DriveEntry } from '../base/state'
import type { Drive } from './drive'
import { toItem } from './items'

const UPLOAD_TYPES = [1, 2, 3, 4, 6] as const
const MEDIA_FILTERS: readonly MediaFilter[] = ['all', 'video', 'audio', 'image']
const SORT_FIELDS: readonly SortField[] = ['default', 'createTime', 'updateTime', 'name', 'fileSize']

// Pieces that the client uploads for a task; they have ids, but no place among the user's files.
const WORK_FILE = /^__clone_tmp_/

export function uploadTypeOf(input: Input) {
  const uploadType = UPLOAD_TYPES.find((type) => type === input.number('uploadType'))
  if (!uploadType) throw badArgument()
  return uploadType
}

function compareBy(field: SortField, a: DriveEntry, b: DriveEntry): number {
  if (field === 'name') return a.name.localeCompare(b.name, 'zh-CN', { numeric: true })
  if (field === 'fileSize') return (a.file?.size ?? 0) - (b.file?.size ?? 0)
  const time = field === 'createTime' ? 'createTime' : 'updateTime'
  return a[time].localeCompare(b[time]) || a.id - b.id
}

function chooseFiles(entries: DriveEntry[], input: Input): DriveEntry[] {
  const mediaType = input.one('mediaType', MEDIA_FILTERS) ?? 'all'
  const field = input.one('sortField', SORT_FIELDS) ?? 'default'
  const direction = (input.text('sortOrder') || (field === 'name' ? 'asc' : 'desc')) === 'asc' ? 1 : -1
  return entries
    .filter((entry) => !entry.folder && !WORK_FILE.test(entry.name))
    .filter((entry) => mediaType === 'all' || mediaKind(fileFormat(entry.name)) === mediaType)
    .sort((a, b) => direction * compareBy(field, a, b))
}

const named = (input: Input) => {
  const keyword = input.text('keyword').toLowerCase()
  return (entry: DriveEntry) => entry.name.toLowerCase().includes(keyword)
}

function toListing(drive: Drive, objects: Objects, entries: DriveEntry[], input: Input): FileListing {
  const found = entries.filter(named(input))
  const paging = input.page()
  const page = paging ? found.slice((paging.page - 1) * paging.size, paging.page * paging.size) : found
  return {
    items: page.map((entry) => toItem(drive, objects, entry)),
    fileCount: paging ? found.length : found.filter((entry) => !entry.folder).length,
    totalSize: found.reduce((sum, { file }) => sum + (file?.size ?? 0), 0),
  }
}

export function browse(drive: Drive, objects: Objects, input: Input): FolderListing {
  const uploadType = uploadTypeOf(input)
  const asked = input.number('folderId') ?? 0
  if (asked === 0) {
    const inProjects = uploadType === 2 || uploadType === 3
    const files = (inProjects ? drive.live() : drive.content(0)).filter((entry) => entry.uploadType === uploadType)
    const projects = inProjects ? [] : drive.folders(drive.catalogId)
    return { ...toListing(drive, objects, [...projects, ...chooseFiles(files, input)], input), folderId: 0 }
  }
  const folder = drive.folder(asked, uploadType)
  // Pages that count entries to page through them never show the folders of task outputs.
  const folders = drive.folders(folder.id).filter((child) => !child.businessKind || !input.page())
  const entries = [...folders, ...chooseFiles(drive.content(folder.id), input)]
  return { ...toListing(drive, objects, entries, input), folderId: folder.id }
}

/** Every file of the user's own, wherever it lies; what tasks made or are made of stays out. */
export function allFiles(drive: Drive, objects: Objects, input: Input): FileListing {
  const files = drive.live().filter((entry) => {
    const ofTask = entry.uploadType === 2 || entry.uploadType === 3 || drive.find(entry.parentId)?.businessKind
    return !ofTask
  })
  return toListing(drive, objects, chooseFiles(files, input), input)
}
