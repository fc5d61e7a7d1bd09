/*
 * Runs the retries on a fake clock, which also drives the Date.now of the simulated move, so no
 * test really waits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onceFree } from './once-free.mjs'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A move that another program's look at the file holds up for so long. */
function heldUp(ms: number, code: string) {
  const free = Date.now() + ms
  return vi.fn(async () => {
    if (Date.now() < free) throw Object.assign(new Error(code), { code })
    return 'moved'
  })
}

test.each(['EPERM', 'EACCES', 'EBUSY'])('%s: a file that is held for a moment is moved after it', async (code) => {
  // Tries come every 50 ms from 0, so the nineteenth, at 900 ms, succeeds.
  const moved = onceFree(heldUp(900, code))
  await vi.advanceTimersByTimeAsync(1000)
  expect(await moved).toBe('moved')
})

test('what lasts longer than a second is told, and what has another reason at once', async () => {
  // The expectation is attached before the clock moves, so the rejection at 1000 ms already has a
  // handler.
  const refused = expect(onceFree(heldUp(60_000, 'EPERM'))).rejects.toThrow('EPERM')
  await vi.advanceTimersByTimeAsync(1000)
  await refused
  const full = heldUp(60_000, 'ENOSPC')
  await expect(onceFree(full)).rejects.toThrow('ENOSPC')
  expect(full).toHaveBeenCalledOnce()
})
