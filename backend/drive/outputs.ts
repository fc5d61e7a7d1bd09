import type { State } from '../base/state'

/** Files that a task has put out go into the recycle bin with it and come back with it. */
export function binOutputs({ drive }: State, fileIds: number[], binned: boolean): void {
  const at = new Date().toISOString()
  for (const id of fileIds) {
    const entry = drive.get(id)
    if (!entry || (entry.deleted && !entry.deleted.withTask)) continue
    drive.update(entry, { deleted: binned ? { at, rootId: 0, folderNames: [], withTask: true } : undefined })
  }
}
