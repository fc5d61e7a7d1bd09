// What a batch export that lost some of its films tells the user, in one line.
import { fromChinese, translate } from '../i18n/translate'

export interface ExportOutcome {
  exported: number
  failed: number
  failures?: readonly { index: number; error?: string }[]
}

const LONGEST_REASON = 120
/** Where several reasons stand beside each other. */
const LONGEST_OF_SEVERAL = 90
const MOST_REASONS = 3
const PASSING_TROUBLE =
  /网络|超时|timeout|timed out|ECONNRESET|ECONNREFUSED|ETIMEDOUT|ENOTFOUND|EAI_AGAIN|socket hang up|fetch failed|下载失败|temporarily unavailable|429|50[234]/i

export const isRetryableExportError = (error: string | undefined): boolean => PASSING_TROUBLE.test(error ?? '')

export function shortenFailureReason(error: string | undefined, limit = LONGEST_REASON): string {
  const reason = fromChinese((error ?? '').replace(/\s+/g, ' ').trim()) || translate('exportFailure.unknown')
  return reason.length > limit ? `${reason.slice(0, limit)}…` : reason
}

interface SharedReason {
  reason: string
  /** Number of the first film that failed so. */
  index: number
  count: number
}

function groupByReason(failures: NonNullable<ExportOutcome['failures']>): SharedReason[] {
  const distinct = new Set(failures.map(({ error }) => shortenFailureReason(error)))
  const limit = distinct.size > 1 ? LONGEST_OF_SEVERAL : LONGEST_REASON
  const groups = new Map<string, SharedReason>()
  for (const { index, error } of failures) {
    const reason = shortenFailureReason(error, limit)
    const group = groups.get(reason) ?? { reason, index, count: 0 }
    group.count++
    groups.set(reason, group)
  }
  return [...groups.values()]
}

export function formatExportFailure({ exported, failed, failures = [] }: ExportOutcome): string {
  const head = translate('exportFailure.head', { exported, failed })
  if (!failures.length) return head
  const groups = groupByReason(failures)
  const items = groups.slice(0, MOST_REASONS).map(({ index, reason, count }) => {
    const extra = count > 1 ? translate('exportFailure.itemExtra', { count }) : ''
    return translate('exportFailure.item', { index, reason, extra })
  })
  const left = groups.length - items.length
  const notes = [
    groups.length > 1 && translate('exportFailure.total', { count: failures.length }),
    left > 0 && translate('exportFailure.moreReasons', { count: left }),
    failures.every(({ error }) => isRetryableExportError(error)) && translate('exportFailure.retryable'),
  ].filter((note) => note !== false)
  const join = (texts: string[]) => texts.join(translate('common.semicolonSep'))
  const tail = notes.length ? translate('exportFailure.tail', { notes: join(notes) }) : ''
  return translate('exportFailure.body', { head, items: join(items), tail })
}
