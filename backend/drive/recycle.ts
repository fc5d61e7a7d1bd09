import type { RecycleFilter, RecycleListing } from '../../common/records/cloud'
import type { Input } from '../base/input'
import { fileFormat, mediaKind } from '../base/media-types'
import type { Objects } from '../base/objects'
import { badArgument, missing } from '../base/refusal'
import type { Deletion, DriveEntry, State } from '../base/state'
import { changeable, touch } from './changes'
import type { Drive } from './drive'
import { toItem } from './items'
import { addEntry } from './projects'

const FILTERS: readonly RecycleFilter[] = ['all', 'video', 'music', 'image']
const KEPT_DAYS = 30

/** The way back: the content root and the names of the folders below it. */
function wayTo(drive: Drive, entry: DriveEntry): Pick<Deletion, 'rootId' | 'folderNames'> {
  const above = drive.lineOf(entry).slice(1)
  const root = above.findIndex((folder) => folder.folderRole >= 2)
  if (root < 0) return { rootId: 0, folderNames: [] }
  const names = above.slice(0, root).map((folder) => folder.name)
  return { rootId: above[root]?.id ?? 0, folderNames: names.reverse() }
}

export function recycle(state: State, drive: Drive, ids: number[]): number {
  const entries = changeable(drive, ids).filter((entry) => !drive.inBin(entry))
  if (entries.some((entry) => entry.folderRole === 1)) throw badArgument('项目不能移入回收站，请彻底删除')
  for (const entry of entries) {
    touch(state, drive, entry.parentId)
    state.drive.update(entry, { deleted: { at: new Date().toISOString(), ...wayTo(drive, entry) } })
  }
  return entries.length
}

const deletedThemselves = (drive: Drive) => drive.all().filter((entry) => entry.deleted && !entry.deleted.withTask)

/** The way back of something in the bin, whether it was deleted itself or lay in a deleted folder. */
function wayBack(drive: Drive, entry: DriveEntry): Pick<Deletion, 'rootId' | 'folderNames'> {
  const line = drive.lineOf(entry)
  const deleted = line.findIndex((above) => above.deleted)
  const { rootId = 0, folderNames = [] } = line[deleted]?.deleted ?? {}
  const between = line.slice(1, deleted + 1).map((folder) => folder.name)
  return { rootId, folderNames: [...folderNames, ...between.reverse()] }
}

/** Finds the folder at the end of a way, and makes again what is no longer there. */
function walkBack(state: State, openDrive: () => Drive, entry: DriveEntry): DriveEntry {
  const drive = openDrive()
  const { rootId, folderNames } = wayBack(drive, entry)
  return folderNames.reduce((parent, name) => {
    const known = openDrive()
      .folders(parent.id)
      .find((folder) => folder.name === name)
    const { enterpriseId, uploadType, id: parentId } = parent
    return known ?? addEntry(state, { enterpriseId, uploadType, parentId, name, folder: true })
  }, drive.findLive(rootId) ?? drive.sharedRoot(entry.uploadType))
}

function restoreOne(state: State, openDrive: () => Drive, entry: DriveEntry): void {
  const isHomeThere = entry.parentId === 0 || openDrive().findLive(entry.parentId)
  const parentId = isHomeThere ? entry.parentId : walkBack(state, openDrive, entry).id
  state.drive.update(entry, { parentId, deleted: undefined })
  touch(state, openDrive(), parentId)
}

export function restore(state: State, openDrive: () => Drive, ids: number[]): number {
  const drive = openDrive()
  const entries = ids.flatMap((id) => drive.find(id) ?? []).filter((entry) => drive.inBin(entry))
  if (!entries.length) throw missing('文件不存在')
  for (const entry of entries) restoreOne(state, openDrive, entry)
  return entries.length
}

function filterOf(input: Input): (entry: DriveEntry) => boolean {
  const filter = input.one('mediaFilter', FILTERS) ?? 'all'
  if (filter === 'all') return () => true
  const kind = filter === 'music' ? 'audio' : filter
  const space = { video: 1, music: 4, image: 6 }[filter]
  return ({ folder, name, uploadType }) => (folder ? uploadType === space : mediaKind(fileFormat(name)) === kind)
}

export const inBinMatching = (drive: Drive, input: Input) => deletedThemselves(drive).filter(filterOf(input))

export function expired(drive: Drive): DriveEntry[] {
  const limit = new Date(Date.now() - KEPT_DAYS * 86_400_000).toISOString()
  return deletedThemselves(drive).filter((entry) => (entry.deleted?.at ?? '') < limit)
}

/** Newest first. The cursor names the last entry answered, so that changes before it shift nothing. */
export function recycleBin(drive: Drive, objects: Objects, input: Input): RecycleListing {
  const folderId = input.number('folderId') ?? 0
  const folder = drive.find(folderId)
  if (folderId && !(folder && drive.inBin(folder))) throw missing('文件夹不存在')
  const entries = folderId ? drive.content(folderId).filter(filterOf(input)) : inBinMatching(drive, input)
  const direction = input.text('sortOrder') === 'asc' ? 1 : -1
  const time = input.text('sortField') === 'createTime' ? 'createTime' : 'updateTime'
  const keyOf = (entry: DriveEntry) =>
    `${time === 'updateTime' && entry.deleted ? entry.deleted.at : entry[time]} ${String(entry.id).padStart(12, '0')}`
  const sorted = entries.sort((a, b) => direction * keyOf(a).localeCompare(keyOf(b)))

  const cursor = input.text('cursor')
  const rest = cursor ? sorted.filter((entry) => direction * keyOf(entry).localeCompare(cursor) > 0) : sorted
  const page = rest.slice(0, input.page()?.size ?? rest.length)
  const last = page.at(-1)
  const hasMore = page.length < rest.length
  return {
    items: page.map((entry) => toItem(drive, objects, entry)),
    fileCount: sorted.length,
    totalSize: sorted.flatMap((entry) => drive.subtree(entry)).reduce((sum, { file }) => sum + (file?.size ?? 0), 0),
    hasMore,
    nextCursor: hasMore && last ? keyOf(last) : null,
  }
}
