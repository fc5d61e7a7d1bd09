/*
 * Checks the background retry through `ErrorState`, with a service answer the test can switch and
 * window focus events in place of the ten-second timer. Two error boxes share one `retry`, and one
 * of them is hidden, so a count of 1 proves that only the visible box tried.
 */
import { expect, test, vi } from 'vitest'
import { mount, settled } from '../../testing/mount'
import { ErrorState } from './states'
import { ServiceCheck } from './use-retry-while-seen'

test('what failed is tried again once the service answers, only where it is seen, and quietly', async () => {
  const retry = vi.fn()
  let isThere = false
  const page = mount(
    <ServiceCheck value={async () => isThere}>
      <ErrorState onRetry={retry} />
      <div hidden>
        <ErrorState onRetry={retry} />
      </div>
    </ServiceCheck>,
  )
  const comeBack = async () => {
    window.dispatchEvent(new Event('focus'))
    await settled()
    return retry.mock.calls.length
  }
  expect(await comeBack()).toBe(0)
  isThere = true
  expect(await comeBack()).toBe(1)
  expect(retry).toHaveBeenLastCalledWith(true)
  page.container.querySelector('button')?.click()
  expect(retry).toHaveBeenLastCalledWith(false)
  page.unmount()
  // The count stays at 2, one quiet try and one press, because unmounting removes the focus
  // listener.
  expect(await comeBack()).toBe(2)
})
