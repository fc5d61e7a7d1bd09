import { isTaskMissingError } from './error-texts'

export const SAVE_RETRY_DELAY_MS = 15_000

/** What nobody can save any more counts as saved, or it would be tried for ever. */
export async function unlessTaskIsGone(write: Promise<unknown>): Promise<void> {
  try {
    await write
  } catch (failure) {
    if (!isTaskMissingError(failure)) throw failure
  }
}
