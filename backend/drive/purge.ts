import { missing, notAllowed, notNow } from '../base/refusal'
import type { Service } from '../base/service'
import type { DriveEntry, StoredFile, User } from '../base/state'
import { Drive } from './drive'
import { SHARED_PROJECT } from './projects'

const keysOf = ({ objectKey, coverKey, spriteKey, indexJson }: StoredFile): string[] =>
  [objectKey, coverKey, spriteKey, ...sheetsOf(indexJson)].filter((key) => key !== undefined)

/** A video's thumbnails may fill several sheets; its index, which clients write, names them all. */
export function sheetsOf(indexJson: string | undefined): string[] {
  try {
    const { images } = JSON.parse(indexJson ?? '{}')
    return Array.isArray(images) ? images.filter((name) => typeof name === 'string') : []
  } catch {
    return []
  }
}

/** Takes entries with everything below them out for good. What was deleted from them earlier stays in the bin. */
export async function erase(service: Service, drive: Drive, entries: DriveEntry[]): Promise<void> {
  const { state, store, objects } = service
  const gone = new Set(entries.flatMap((entry) => drive.subtree(entry)))
  state.drive.remove(gone)
  // A service that is killed here keeps files that nobody lists, never a list of files that are gone.
  await store.flush()
  const keys = [...gone].flatMap(({ file }) => (file ? keysOf(file) : []))
  const owner = { enterpriseId: drive.enterpriseId, userId: 0 }
  await objects.remove(keys.filter((key) => objects.isOfTeam(owner, key)))
}

/** The same for files that a task has made or used; those that are gone already don't matter. */
export async function eraseFiles(service: Service, enterpriseId: number, fileIds: Iterable<number>): Promise<void> {
  const drive = new Drive(service.state, enterpriseId)
  await erase(
    service,
    drive,
    [...new Set(fileIds)].flatMap((id) => drive.find(id) ?? []),
  )
}

/** A project takes along what was deleted from it before. */
function withDeleted(drive: Drive, project: DriveEntry): DriveEntry[] {
  const roots = new Set(drive.folders(project.id).map((root) => root.id))
  return [project, ...drive.all().filter(({ deleted }) => deleted && roots.has(deleted.rootId))]
}

/** Answers how many were purged, and which of them were projects. */
export async function purge(service: Service, user: User, ids: number[]) {
  const drive = new Drive(service.state, user.enterpriseId)
  const entries = ids.flatMap((id) => drive.find(id) ?? [])
  if (!entries.length) throw missing('文件不存在')
  if (entries.some((entry) => entry.folderRole >= 2)) throw notNow('系统文件夹不能删除')
  if (entries.some((entry) => entry.folderRole === 1 && entry.name === SHARED_PROJECT))
    throw notNow(`${SHARED_PROJECT}不能删除`)
  const ownersOnly = entries.some((entry) => entry.folderRole === 1 || drive.inBin(entry))
  if (ownersOnly && user.userType !== 1) throw notAllowed('仅主账号可以彻底删除')
  const projects = entries.filter((entry) => entry.folderRole === 1)
  const doomed = entries.flatMap((entry) => (entry.folderRole === 1 ? withDeleted(drive, entry) : [entry]))
  await erase(service, drive, doomed)
  return { affected: entries.length, projects }
}
