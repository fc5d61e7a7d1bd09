import { ApiError } from '../../../common/errors'
import { requestJson } from '../../core/backend-client'
import { reasonOf } from '../../core/failures'
import { cancellable, pause, polling, waitFor } from '../../core/waiting'
import { DRIVE_API } from '../paths'

/** A file that breaks its line each time must not hold up those behind it. */
const MOST_TRIES = 5
/** What a line that broke leaves behind; a file that can't be read or is refused has other reasons. */
const BROKEN_LINE = /网络波动|超时/

/** Any answer will do, a refusal too. */
const isServiceThere = () =>
  requestJson(DRIVE_API.stats, {}, { onlyAsks: false }).then(
    () => true,
    (failure) => failure instanceof ApiError,
  )

interface Patience {
  isCancelled(): boolean
  /** The service can't be reached for now. */
  onOutage(): void
}

/** Takes a step again when the network is back: without that, a minute offline would cost a whole queue of files. */
export const throughOutages = <T>(step: () => Promise<T>, { isCancelled, onOutage }: Patience): Promise<T> =>
  cancellable(isCancelled, async (signal) => {
    for (let tries = 1; ; tries++) {
      try {
        return await step()
      } catch (failure) {
        if (failure instanceof ApiError || isCancelled() || tries === MOST_TRIES) throw failure
        const isThere = await waitFor(isServiceThere(), signal)
        if (isThere && !BROKEN_LINE.test(reasonOf(failure))) throw failure
        if (!isThere) onOutage()
        do await pause(polling.everyMs, signal)
        while (!(await waitFor(isServiceThere(), signal)))
      }
    }
  })
