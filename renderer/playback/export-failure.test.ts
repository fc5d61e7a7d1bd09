import { afterEach, expect, test } from 'vitest'
import { loadEnglishMessages, setCurrentLocale } from '../i18n/translate'
import { type ExportOutcome, formatExportFailure } from './export-failure'

afterEach(() => setCurrentLocale('zh-CN'))

const failed = (...errors: (string | undefined)[]): ExportOutcome => ({
  exported: 3,
  failed: errors.length,
  failures: errors.map((error, index) => ({ index: index + 4, error })),
})

test.each([
  ['nothing failed', { exported: 5, failed: 0 }, '已导出 5 条，0 条失败'],
  [
    'one reason for all',
    failed('timeout', ' timeout '),
    '已导出 3 条，2 条失败：混剪成片 4 —— timeout（等 2 条）（网络波动，可直接重试）',
  ],
  [
    'more reasons than are told',
    failed('a', 'b', 'c', 'd', undefined),
    '已导出 3 条，5 条失败：混剪成片 4 —— a；混剪成片 5 —— b；混剪成片 6 —— c（共 5 条失败；另有 2 种原因，详见控制台）',
  ],
  ['a long one', failed('x'.repeat(150)), `已导出 3 条，1 条失败：混剪成片 4 —— ${'x'.repeat(120)}…`],
  [
    'two long ones',
    failed('x'.repeat(150), ''),
    `已导出 3 条，2 条失败：混剪成片 4 —— ${'x'.repeat(90)}…；混剪成片 5 —— 未知原因（共 2 条失败）`,
  ],
])('%s', (_name, outcome, text) => expect(formatExportFailure(outcome)).toBe(text))

test('in English', async () => {
  await loadEnglishMessages()
  setCurrentLocale('en-US')
  expect(formatExportFailure(failed('HTTP 503', 'HTTP 503'))).toBe(
    'Exported 3, 2 failed: Variant 4 — HTTP 503 (+2) (Network hiccup — retry is safe)',
  )
})
