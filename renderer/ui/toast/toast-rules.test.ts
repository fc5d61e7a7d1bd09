/*
 * Checks the rules that turn a message into what a toast shows: its tone, its time on screen and
 * its readable text. Only plain functions are called, so no page or timer is needed.
 */
import { expect, test } from 'vitest'
import { stripRemoteErrorPrefix } from './remote-error'
import { guessTone, toastDurationMs, toastText } from './toast-rules'

// Time grows by 90 ms for each character after the 16th. 40 characters give 2200 + 24 * 90 = 4360.
// Emoji count once each, so 60 give 4000 + 44 * 90 = 7960, and 120 characters reach the limit of
// 9000.
test.each([
  ['保存成功', 'success', 2200],
  ['文件上传失败请重试', 'error', 4000],
  ['已保存脚本，但封面上传失败', 'error', 4000],
  ['请先保存后再导出已保存的内容', 'warning', 2200],
  ['Upload FAILED', 'error', 4000],
  ['Pick a folder', 'info', 2200],
  ['Choose a folder', 'warning', 2200],
  ['Shot deleted', 'success', 2200],
  [`${'很'.repeat(39)}好`, 'info', 4360],
  [`失败${'😀'.repeat(58)}`, 'error', 7960],
  ['长'.repeat(120), 'info', 9000],
] as const)('"%s" is told as %s for %d ms', (text, tone, duration) => {
  expect([guessTone(text), toastDurationMs(text, tone)]).toEqual([tone, duration])
})

test('what a user cannot read becomes one sentence; the platform wrapper never shows', () => {
  const unreadable = {
    get msg(): string {
      throw new Error('gone')
    },
  }
  for (const noise of ['', undefined, {}, 'HTTP 502', 'fetch failed', unreadable])
    expect(toastText(noise)).toBe('网络波动，请稍后再试')
  expect(toastText(new Error("Error invoking remote method 'remix:getTask': Error: taskId 无效"))).toBe('taskId 无效')
})

test('a message template gets the business text of a failed call', () => {
  const call = "Error invoking remote method 'remix:saveRewriteShots': "
  expect(stripRemoteErrorPrefix(new Error(`${call}ApiError: 分镜已被删除`))).toBe('分镜已被删除')
  // Without the ApiError mark only the wrapper is cut off, so the inner "Error:" stays.
  expect(stripRemoteErrorPrefix(new Error(`${call}Error: 分镜已被删除`))).toBe('Error: 分镜已被删除')
})
