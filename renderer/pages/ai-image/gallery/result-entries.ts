import type { ImageGenResult, ImageGenTask } from '../../../../common/records/image-gen'
import { isReadyResult, resultSlotsOf } from '../results/task-results'

/** One picture of the gallery, finished or not. */
export interface ReplaceResultEntry {
  key: string
  task: ImageGenTask
  result: ImageGenResult
}

// A task that has not changed keeps its entries, and so its cards are not drawn again.
const known = new WeakMap<ImageGenTask, readonly ReplaceResultEntry[]>()

function entriesOf(task: ImageGenTask): readonly ReplaceResultEntry[] {
  const entries =
    known.get(task) ?? resultSlotsOf(task, true).map((result) => ({ key: `${task.id}:${result.index}`, task, result }))
  known.set(task, entries)
  return entries
}

export const toReplaceResultEntries = (tasks: readonly ImageGenTask[]): ReplaceResultEntry[] => tasks.flatMap(entriesOf)

export const readyEntries = (entries: readonly ReplaceResultEntry[]) =>
  entries.filter(({ result }) => isReadyResult(result))
