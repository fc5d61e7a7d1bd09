import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mount, settled } from '../testing/mount'
import { isActivePage, isMixEditActive, setActivePage, subscribeActivePage, useIsActivePage } from './active-page'
import { registerBeforeQuitHook, runBeforeQuitHooks } from './before-quit'

const seen: boolean[] = []
function Page() {
  seen.push(useIsActivePage('mix-edit:42'), useIsActivePage('mix-edit'))
  return null
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  setActivePage(null)
  vi.useRealTimers()
})

test('the bare editor key stands for any timeline editor, save for a page that asks about itself', async () => {
  const page = mount(<Page />)
  const listener = vi.fn()
  const unsubscribe = subscribeActivePage(listener)
  setActivePage('mix-edit:42')
  setActivePage('mix-edit:42')
  await settled()
  expect(listener).toHaveBeenCalledTimes(1)
  expect(['mix-edit:42', 'mix-edit', 'mix-edit:7'].map(isActivePage)).toEqual([true, true, false])
  expect([isMixEditActive(), isMixEditActive('mix-edit')]).toEqual([true, false])
  expect(seen).toEqual([false, false, true, false])
  unsubscribe()
  page.unmount()
})

test('quitting waits for what still saves, at most five seconds, whatever fails', async () => {
  let ended = false
  const run = () => {
    ended = false
    void runBeforeQuitHooks().then(() => {
      ended = true
    })
  }
  run()
  await settled()
  expect(ended).toBe(true)

  const save = vi.fn(() => new Promise((resolve) => setTimeout(resolve, 300)))
  const throws = () => {
    throw new Error('no project')
  }
  const remove = [save, throws, () => Promise.reject(new Error('offline'))].map(registerBeforeQuitHook)
  run()
  await vi.advanceTimersByTimeAsync(299)
  expect(ended).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(ended).toBe(true)

  remove.push(registerBeforeQuitHook(() => new Promise(() => {})))
  run()
  await vi.advanceTimersByTimeAsync(4999)
  expect(ended).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(ended).toBe(true)
  for (const each of [...remove, ...remove]) each()
})
