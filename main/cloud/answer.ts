import type { Answer } from '../../common/records/compose'
import { reasonOf } from '../core/failures'

/** A record that pages inspect: the work's fields, or the text of its failure. */
export async function answerWith<T extends object>(fallback: string, work: () => T | Promise<T>): Promise<Answer<T>> {
  try {
    return { ok: true, ...(await work()) }
  } catch (failure) {
    return { ok: false, error: reasonOf(failure, fallback) }
  }
}
