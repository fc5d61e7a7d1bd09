// Waits of the speech client: they end early when the user cancels.
import { isRefusal } from '../task-center/paid-order'

export const TTS_RETRY_ATTEMPTS = 3
export const TTS_RETRY_BASE_DELAY_MS = 700

const CANCELLED_NAME = 'TtsCancelledError'

export class TtsCancelledError extends Error {
  constructor() {
    super('已取消朗读')
    this.name = CANCELLED_NAME
  }
}

/** Errors that crossed a boundary keep only their name. */
export const isTtsCancelled = (failure: unknown): boolean => failure instanceof Error && failure.name === CANCELLED_NAME

/** As the reason of a signal it ends the work with the failure in place of a cancellation. */
export class TtsRefusal {
  constructor(readonly failure: unknown) {}
}

export function throwIfTtsCancelled(signal?: AbortSignal): void {
  if (!signal?.aborted) return
  throw signal.reason instanceof TtsRefusal ? signal.reason.failure : new TtsCancelledError()
}

/** Never fails: whoever waits checks the signal afterwards. */
export function abortableSleep(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal?.aborted) return resolve()
    const end = () => {
      clearTimeout(timer)
      signal?.removeEventListener('abort', end)
      resolve()
    }
    const timer = setTimeout(end, ms)
    signal?.addEventListener('abort', end)
  })
}

/** Trouble of networks and servers, which may pass. */
export const isTransientTtsError = (failure: unknown): boolean => !isRefusal(failure)

export async function withTransientRetry<Result>(
  call: () => Promise<Result>,
  attempts = TTS_RETRY_ATTEMPTS,
  signal?: AbortSignal,
): Promise<Result> {
  for (let attempt = 1; ; attempt++) {
    throwIfTtsCancelled(signal)
    try {
      return await call()
    } catch (failure) {
      if (attempt >= attempts || isTtsCancelled(failure) || !isTransientTtsError(failure)) throw failure
    }
    await abortableSleep(TTS_RETRY_BASE_DELAY_MS * 2 ** (attempt - 1), signal)
  }
}
