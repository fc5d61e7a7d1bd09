/*
 * Mounts a picture whose load errors are sent by hand under fake timers, and checks that its count
 * grows with each failure but stands still while the page is hidden.
 */
import { expect, test, vi } from 'vitest'
import { mount } from '../../testing/mount'
import { useTries } from './use-tries'

const MINUTE_MS = 60_000
let tries: ReturnType<typeof useTries>
function Picture() {
  tries = useTries(5000)
  return <img key={tries.count} alt="" onError={tries.tryAgain} />
}

test('what does not load is asked for again, but not for a page that nobody sees', () => {
  vi.useFakeTimers()
  const shown = mount(<Picture />)
  const { container } = shown
  container.className = 'page-keepalive'
  const fail = () => {
    container.querySelector('img')?.dispatchEvent(new Event('error'))
    vi.advanceTimersByTime(MINUTE_MS)
    shown.draw(<Picture />)
    return tries.count
  }
  expect([fail(), fail(), fail()]).toEqual([1, 2, 3])
  container.hidden = true
  expect(fail()).toBe(3)
  container.hidden = false
  // The waiting try looks again every 5000 ms, so one such step is enough.
  vi.advanceTimersByTime(5000)
  shown.draw(<Picture />)
  expect(tries.count).toBe(4)
  shown.unmount()
  vi.useRealTimers()
})
