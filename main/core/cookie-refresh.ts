import { objects } from '../../bridge/objects'
import type { LogLine } from '../../common/records/core'
import { send } from './channels'

const PERIOD_MS = 30 * 60_000
const MAX_AGE_MS = 50 * 60_000

export type RefreshCookies = (options: { maxAgeMs: number; onLog(line: LogLine): void }) => Promise<unknown>

/** Refreshes every half hour, the first time half an hour after the start. Answers the function that ends it. */
export function startCookieRefresh(refresh: RefreshCookies): () => void {
  const onLog = (line: LogLine) => send(objects.smartParse.onLog, line)
  const timer = setInterval(() => {
    refresh({ maxAgeMs: MAX_AGE_MS, onLog }).catch(() => undefined)
  }, PERIOD_MS)
  return () => clearInterval(timer)
}
