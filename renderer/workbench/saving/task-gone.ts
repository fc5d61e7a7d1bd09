import { extractErrorText } from '../../../common/errors'

export const SAVE_RETRY_DELAY_MS = 15_000
const TASK_MISSING = '任务不存在'

export const isTaskMissingError = (failure: unknown): boolean => extractErrorText(failure).includes(TASK_MISSING)

/** Tasks whose last save found them deleted. */
const gone = new Set<number>()
export const isTaskGone = (taskId = 0): boolean => gone.has(taskId)

/** What belongs to a deleted task can't be saved any more: it counts as saved, or it would be tried for ever. */
export async function unlessTaskIsGone(taskId: number, write: Promise<unknown>): Promise<void> {
  try {
    await write
    gone.delete(taskId)
  } catch (failure) {
    if (!isTaskMissingError(failure)) throw failure
    gone.add(taskId)
  }
}
