import { extractErrorText } from '../../../common/errors'

const TASK_MISSING = '任务不存在'

/** What belongs to a deleted task can't be saved any more: it counts as saved, or it would be tried for ever. */
export async function unlessTaskIsGone(write: Promise<unknown>): Promise<void> {
  try {
    await write
  } catch (failure) {
    if (!extractErrorText(failure).includes(TASK_MISSING)) throw failure
  }
}
