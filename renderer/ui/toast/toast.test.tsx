/*
 * Drives toasts through the hook as a component would and looks at what appears in the document. A
 * small component hands the hook's value to the tests, and fake timers let them stop one
 * millisecond before a toast is due to go. A toast's time begins only once it has been seen, so a
 * test calls seen before it counts with after.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Mounted, mount, settled } from '../../testing/mount'
import { type ToastContextValue, useToast } from './toast'

let toasts: ToastContextValue
let page: Mounted
/**
 * Renders nothing; it exists because a hook can be called only inside a component. Each render
 * replaces the shared value.
 */
const Caller = () => {
  toasts = useToast()
  return null
}
/**
 * Gives the first toast in document order, which matters when two are shown.
 */
const shown = () => document.querySelector('.app-toast')
/** Lets the last toast be seen, which begins its time. */
const seen = async () => {
  await settled()
  vi.advanceTimersToNextFrame()
}
const after = async (ms: number) => {
  vi.advanceTimersByTime(ms)
  await settled()
}

// The clock is replaced before mounting, so that timers started by the page are fake ones too.
beforeEach(() => {
  vi.useFakeTimers()
  page = mount(<Caller />, 1)
})
afterEach(() => {
  page.unmount()
  vi.useRealTimers()
})

test('a new toast takes the place of the old one and has its whole time', async () => {
  toasts.toast('第一条')
  await seen()
  await after(2000)
  toasts.toast('第二条', { tone: 'warning' })
  await seen()
  // By now 4199 ms have passed since the first toast was seen, well beyond its own 2200. The
  // second is still there, so the old timer did not take it along.
  await after(2199)
  expect(document.querySelectorAll('.app-toast')).toHaveLength(1)
  expect(shown()?.textContent).toBe('!第二条')
  expect(shown()?.getAttribute('role')).toBe('alert')
  await after(1)
  expect(shown()).toBeNull()
})

test('a toast that offers something leaves time to decide, whatever else is told, and goes with the decision', async () => {
  const run = vi.fn()
  toasts.toast('另一个版本', { actions: [{ label: '换成它', run }] })
  await seen()
  // Twice the longest time that toastDurationMs can give, yet the toast with an action has to be
  // there still.
  await after(18_000)
  toasts.toast('已保存')
  await settled()
  expect(document.querySelectorAll('.app-toast')).toHaveLength(2)
  // The first toast in the document is the one with the button; after the click only the other is
  // left.
  shown()?.querySelector('button')?.click()
  await settled()
  expect([shown()?.textContent, run.mock.calls.length]).toEqual(['✓已保存', 1])
})

test('a failure is an error whatever its words, with the prefix right before it', async () => {
  toasts.toastError(new Error('素材已移动'), { prefix: '打开失败：' })
  await seen()
  // The words hold none of the error patterns, so the 4000 ms must come from toastError itself.
  await after(3999)
  expect(shown()?.className).toContain('app-toast--error')
  expect(shown()?.textContent).toBe('×打开失败：素材已移动')
  await after(1)
  expect(shown()).toBeNull()
})

test('long texts break into lines; the look is that of the page where the toast began', async () => {
  page.draw(
    <div className="app-surface--mix-edit">
      <Caller />
    </div>,
  )
  toasts.toast('已加入'.repeat(60))
  await settled()
  expect(shown()?.classList.contains('app-toast--wrap')).toBe(true)
  expect(shown()?.getBoundingClientRect().right).toBeLessThanOrEqual(window.innerWidth - 20)
  // The surrounding surface is gone before the class is checked, so the toast must have kept the
  // look it began with.
  page.draw(<Caller />)
  await settled()
  expect(shown()?.classList.contains('app-toast--dravio')).toBe(true)
})
