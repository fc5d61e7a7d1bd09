import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Retries } from './retries'

const HOUR_MS = 3_600_000
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('what is missing is asked for as long as it can be seen, and told of after the third time', () => {
  const page = document.createElement('div')
  page.className = 'page-keepalive'
  const told: boolean[] = []
  const fail = () => void told.push(!retries.plan({ file: 'gone.mp4' }))
  const ask = vi.fn(fail)
  const retries = new Retries(page.appendChild(document.createElement('video')), ask)
  fail()
  vi.advanceTimersByTime(60_000)
  expect(told.slice(0, 4)).toEqual([false, false, true, true])
  expect(ask.mock.calls.length).toBeGreaterThan(10)

  const before = ask.mock.calls.length
  page.hidden = true
  vi.advanceTimersByTime(HOUR_MS)
  expect(ask).toHaveBeenCalledTimes(before)
  page.hidden = false
  vi.advanceTimersByTime(5000)
  expect(ask).toHaveBeenCalledTimes(before + 1)

  // Two reasons to hope are no reason to ask twice.
  ask.mockImplementation(() => {})
  retries.hasten()
  retries.hasten()
  expect(ask).toHaveBeenCalledTimes(before + 2)
  retries.end()
  vi.advanceTimersByTime(HOUR_MS)
  expect(ask).toHaveBeenCalledTimes(before + 2)
})
