import type { FileRecord } from '../../common/records/remix'
import type { Service } from '../base/service'
import { toFileRecord } from './items'

/** A file as tasks name it; one that the user has deleted is none any more. */
export function fileOf({ state, objects }: Service, fileId: number | undefined): FileRecord | undefined {
  const entry = state.drive.get(fileId ?? 0)
  return entry?.deleted && !entry.deleted.withTask ? undefined : toFileRecord(objects, entry)
}

/** Where the file lies on this machine. */
export const pathOf = ({ state, objects }: Service, fileId: number | undefined): string | undefined =>
  objects.file(state.drive.get(fileId ?? 0)?.file?.objectKey ?? '')

/** As its index says; 0 when it has none, or one that can't be read. */
export function secondsOf({ state }: Service, fileId: number): number {
  try {
    return Number(JSON.parse(state.drive.get(fileId)?.file?.indexJson ?? '{}').duration) || 0
  } catch {
    return 0
  }
}
