import { extractErrorText } from '../../../common/errors'

export const SAVE_RETRY_DELAY_MS = 15_000
const TASK_MISSING = '任务不存在'

export const isTaskMissingError = (failure: unknown): boolean => extractErrorText(failure).includes(TASK_MISSING)

/** What belongs to a deleted task can't be saved any more: it counts as saved, or it would be tried for ever. */
export async function unlessTaskIsGone(write: Promise<unknown>): Promise<void> {
  try {
    await write
  } catch (failure) {
    if (!isTaskMissingError(failure)) throw failure
  }
}
