/*
 * Checks the wording of `formatTimeAgo` against a fixed present, so the results do not depend on
 * the clock.
 */
import { expect, test } from 'vitest'
import { formatTimeAgo } from './time-ago'

const NOW = Date.parse('2026-04-12T12:00:00Z')
const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

// Counts are rounded down within their unit: 29 days are 4 weeks, 364 days are 12 months of 30.
test.each([
  [MINUTE / 2, '1分钟前'],
  [-10 * MINUTE, '1分钟前'],
  [59 * MINUTE, '59分钟前'],
  [60 * MINUTE, '1小时前'],
  [6 * DAY, '6天前'],
  [29 * DAY, '4周前'],
  [30 * DAY, '1个月前'],
  [364 * DAY, '12个月前'],
  [365 * DAY, '1年前'],
])('%i ms ago reads %s', (passed, text) => {
  expect(formatTimeAgo(new Date(NOW - passed).toISOString(), NOW)).toBe(text)
})

test('a time that cannot be read is just now', () => {
  expect(formatTimeAgo('gestern', NOW)).toBe('刚刚')
  expect(formatTimeAgo(undefined, NOW)).toBe('刚刚')
})
