import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { placeOrder } from './paid-order'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Looks = (number[] | 'offline')[]

/** What comes of an order that fails; `looks` are the ids that are listed then, one list after the other. */
async function outcome(failure: string, looks: Looks) {
  let isSent = false
  const newest = vi.fn(async () => {
    const ids = isSent ? (looks.length > 1 ? looks.shift() : looks[0]) : [1]
    if (ids === 'offline') throw new Error('fetch failed')
    return (ids ?? []).map((id) => ({ id }))
  })
  const order = async () => {
    isSent = true
    throw new Error(failure)
  }
  const placed = placeOrder(newest, ({ id }) => id !== 2, order).catch(({ message }) => message)
  await vi.runAllTimersAsync()
  return placed
}

test.each<[string, string, Looks, unknown]>([
  ['its answer was lost', '网络波动，请稍后再试', [[3, 2, 1]], { id: 3 }],
  ['the network is back later', 'fetch failed', ['offline', 'offline', [3, 1]], { id: 3 }],
  ['the service was slow', '请求超时，请稍后重试', [[1], [1], [3, 1]], { id: 3 }],
  ['it never arrived, a colleague ordered', 'fetch failed', [[2, 1]], 'fetch failed'],
  ['it was refused', '额度不足', [[1], [3, 1]], '额度不足'],
  ['it was refused, and a deletion has brought an older one into the list', '额度不足', [[0]], '额度不足'],
])('an order fails: %s', async (_name, failure, looks, expected) => {
  expect(await outcome(failure, looks)).toEqual(expected)
})
