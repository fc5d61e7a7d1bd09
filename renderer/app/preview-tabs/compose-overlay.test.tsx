/*
 * Tests the compose overlay together with its hook, on fake time and through what the document
 * shows. A small component plays the window, with the key of the tab on screen as its prop. Most
 * checks stop one millisecond before a limit, where the message must still stand, and then let the
 * overlay leave.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Mounted, mount, settled } from '../../testing/mount'
import { PLAYBACK_OVERLAY_EXIT_MS } from '../../ui/progress/playback-loading-overlay'
import { ComposeOverlay } from './compose-overlay'
import {
  COMPOSE_OVERLAY_MIN_MS,
  COMPOSE_OVERLAY_SAFETY_MS,
  type ComposeActions,
  DUBBING_STALL_MS,
  useComposeOverlay,
} from './use-compose-overlay'

let actions: ComposeActions
/**
 * Hands the hook's actions out to the tests, which call them as the shell and the pages would.
 */
function Area({ current }: { current: string }) {
  const compose = useComposeOverlay(current)
  actions = compose.actions
  return <ComposeOverlay {...compose} onTarget={compose.composing.tabKey === current} />
}

const TARGET = 'mix-preview:p'
const ELSEWHERE = 'mix-edit:1'
let page: Mounted
const show = (current: string) => page.draw(<Area current={current} />)
const message = () => document.querySelector('[data-testid="mix-compose-overlay"] span:nth-of-type(2)')?.textContent
const toast = () => document.querySelector('.app-toast')?.textContent ?? ''
/**
 * Timers that fire change state, and settled lets those changes be drawn before the next check.
 */
async function pass(ms: number) {
  vi.advanceTimersByTime(ms)
  await settled()
}
/** Its end has steps of its own, each drawn before the next begins. */
async function leaves() {
  // Four halves make twice the exit time in all, with a draw after each, since a later step may
  // set its timer only once the earlier one is drawn.
  for (let step = 0; step < 4; step++) await pass(PLAYBACK_OVERLAY_EXIT_MS / 2)
  return message() === undefined
}
async function begin(speaks: boolean) {
  // Composing begins while another tab is on screen; the cover starts with the draw that follows.
  actions.begin(TARGET, speaks)
  show(TARGET)
  await settled()
}

beforeEach(() => {
  // Comes before the mount, so that timers set by the first draw are fake as well.
  vi.useFakeTimers()
  page = mount(<Area current={ELSEWHERE} />)
})
afterEach(() => {
  page.unmount()
  vi.useRealTimers()
})

test('variants that are ready at once stay covered for two seconds in all', async () => {
  await begin(false)
  await pass(300)
  // A report from another preview must not count for this one.
  actions.variantsReady('mix-preview:other')
  actions.variantsReady(TARGET)
  // With the 300 already passed, this adds up to one millisecond less than the minimum.
  await pass(COMPOSE_OVERLAY_MIN_MS - 301)
  expect(message()).toBe('合成中，请稍后')
  expect(await leaves()).toBe(true)
})

test('variants that never report are waited for ten seconds', async () => {
  await begin(false)
  await pass(COMPOSE_OVERLAY_SAFETY_MS - 1)
  expect(message()).toBe('合成中，请稍后')
  expect(await leaves()).toBe(true)
})

test('a voice-over is told as it goes on, and waited for until it stalls', async () => {
  await begin(true)
  const report = async (progress: Parameters<ComposeActions['dubbingProgress']>[1]) => {
    actions.dubbingProgress(TARGET, progress)
    await settled()
    // Almost the whole stall time passes after each report, so the overlay outlasts three of them
    // only if each report starts the wait again.
    await pass(DUBBING_STALL_MS - 1)
    return message()
  }
  expect(await report({ done: 10, total: 100, finished: false })).toBe('正在合成口播配音，请稍后')
  expect(await report({ done: 99, total: 100, finished: false })).toBe('正在生成组合清单，请稍后')
  // The percentage is still 99, yet the message about the retry takes precedence.
  const retrying = { failedCount: 3, round: 1, totalRounds: 2 }
  expect(await report({ done: 99, total: 100, finished: false, retrying })).toBe('有 3 条配音失败，正在自动重试（1/2）')
  // The last missing millisecond since the third report.
  await pass(1)
  expect(toast()).toContain('配音耗时过久')
  expect(await leaves()).toBe(true)
})

test('nobody waits elsewhere, and on return only for what is still missing', async () => {
  await begin(true)
  show(ELSEWHERE)
  expect(message()).toBe(undefined)
  // Twice the stall time passes without ending the wait, as the stall timer runs only while the
  // tab is covered.
  await pass(DUBBING_STALL_MS * 2)
  show(TARGET)
  await settled()
  expect(message()).toBe('正在合成口播配音，请稍后')

  show(ELSEWHERE)
  actions.variantsReady(TARGET)
  // The finished report closes the overlay even though its tab is not on screen.
  actions.dubbingProgress(TARGET, { done: 100, total: 100, finished: true })
  await settled()
  show(TARGET)
  await settled()
  expect(message()).toBe(undefined)

  actions.begin(TARGET, true)
  actions.tabClosed(TARGET)
  show('mix-preview:other')
  await settled()
  expect(message()).toBe(undefined)
})
