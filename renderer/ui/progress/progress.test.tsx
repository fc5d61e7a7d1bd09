/*
 * Runs the loading overlays and the panel on a fake clock and reads the percent and texts from the
 * page. The expected times sit one millisecond before and after the limits where it matters, so
 * changing a delay or a default duration in the components breaks them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Mounted, mount, settled } from '../../testing/mount'
import { AiLoadingOverlay } from './ai-loading-overlay'
import { AiLoadingPanel } from './ai-loading-panel'
import { PLAYBACK_OVERLAY_EXIT_MS, PlaybackLoadingOverlay } from './playback-loading-overlay'

let page: Mounted
/**
 * Timers alone do not redraw the page at once, so the draws they cause are waited for as well.
 */
const after = async (ms: number) => {
  vi.advanceTimersByTime(ms)
  await settled()
}
const textOf = (testId: string) => document.querySelector(`[data-testid="${testId}"]`)?.textContent
const percent = () => textOf('playback-loading-percent')

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Unmounts first, so that the components clear their timers on the same fake clock that made
  // them.
  page.unmount()
  vi.useRealTimers()
})

test('the percent nears 99 by itself, then shows 100 and goes once the work is done', async () => {
  page = mount(<PlaybackLoadingOverlay open expectedMs={1430} />)
  await after(700)
  // The time constant is 1430 / 4600, about 0.311 s, and 1 - e^(-0.7 / 0.311) is about 0.895.
  expect(percent()).toBe('89%')
  await after(800)
  expect(percent()).toBe('99%')
  page.draw(<PlaybackLoadingOverlay open={false} expectedMs={1430} />)
  // One millisecond short of the finish delay of 150.
  await after(149)
  expect(percent()).toBe('99%')
  await after(1)
  expect(percent()).toBe('100%')
  // 150 ms have passed since the closing, so this stops at 569 of 570.
  await after(PLAYBACK_OVERLAY_EXIT_MS - 151)
  expect(percent()).toBe('100%')
  await after(1)
  expect(percent()).toBeUndefined()
})

test('work that starts again at once neither hides the overlay nor shows it as done', async () => {
  page = mount(<PlaybackLoadingOverlay open percent={99.7} />)
  page.draw(<PlaybackLoadingOverlay open={false} percent={99.7} />)
  // Less than the finish delay, so the draw that follows still cancels the exit.
  await after(140)
  page.draw(<PlaybackLoadingOverlay open percent={99.7} />)
  // Well past the whole exit, had it not been cancelled.
  await after(1000)
  expect(percent()).toBe('99%')
  page.draw(<PlaybackLoadingOverlay open suppressed percent={99.7} />)
  expect(percent()).toBeUndefined()
})

test('a uniform run stops short of 100 until the work is done, and reports its end once', async () => {
  const onComplete = vi.fn()
  const draw = (completing: boolean) => (
    <AiLoadingOverlay
      open
      label=""
      expectedDurationMs={1000}
      startProgress={50}
      completing={completing}
      onComplete={onComplete}
    />
  )
  page = mount(draw(false))
  const shown = () => document.querySelector('.ai-loading-overlay__panel')?.getAttribute('aria-valuenow')
  await after(500)
  // From 50 to 99 in 1000 ms makes 74.5 at half time; the range leaves room for where the last
  // frame falls.
  expect(Number(shown())).toBeGreaterThanOrEqual(73)
  expect(Number(shown())).toBeLessThanOrEqual(75)
  await after(2000)
  expect(shown()).toBe('99')
  // No time has to pass for the 100, only for the report after it.
  page.draw(draw(true))
  expect(shown()).toBe('100')
  // The default delay before the report is 1000 ms.
  await after(999)
  expect(onComplete).not.toHaveBeenCalled()
  await after(5000)
  expect(onComplete).toHaveBeenCalledTimes(1)
})

// Each row gives the progress, the status, the number expected and the text expected. The rows
// cover values outside the range, a blank status, the edge between two stages and a status that
// replaces the stage.
test.each([
  [-5, undefined, '0', 'AI 引擎启动中...'],
  [15, '  ', '15', 'AI 引擎启动中...'],
  [15.2, undefined, '15', '正在理解你的内容...'],
  [100.4, undefined, '100', '即将完成...'],
  [40, '正在上传第 2 个', '40', '正在上传第 2 个'],
])('%d percent with status %j', (progress, statusText, value, text) => {
  page = mount(<AiLoadingPanel label="" progress={progress} statusText={statusText} />)
  const panel = page.container.querySelector('[role=status]')
  expect(panel?.getAttribute('aria-valuenow')).toBe(value)
  expect(panel?.querySelector('.ai-loading-overlay__stage-text')?.textContent).toBe(text)
})
