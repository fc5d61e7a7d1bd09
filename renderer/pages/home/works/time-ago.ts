import type { I18nKey } from '../../../i18n/translate'
import { translate } from '../../../i18n/translate'

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS
const DAY_MS = 24 * HOUR_MS

type TimeKey = Extract<I18nKey, `time.${string}Ago`>
/** Each unit serves until the next one begins. */
const UNITS: readonly (readonly [number, TimeKey])[] = [
  [365 * DAY_MS, 'time.yearsAgo'],
  [30 * DAY_MS, 'time.monthsAgo'],
  [7 * DAY_MS, 'time.weeksAgo'],
  [DAY_MS, 'time.daysAgo'],
  [HOUR_MS, 'time.hoursAgo'],
]

/** Such as "3小时前"; what is newer than a minute counts as one. */
export function formatTimeAgo(date: string | undefined, now = Date.now()): string {
  const passed = now - Date.parse(date ?? '')
  if (Number.isNaN(passed)) return translate('time.justNow')
  const [length, key] = UNITS.find(([unit]) => passed >= unit) ?? [MINUTE_MS, 'time.minutesAgo' as const]
  return translate(key, { count: Math.max(1, Math.floor(passed / length)) })
}
