/*
 * Drives a list whose requests are answered by hand, so that answers can come late, fail or be
 * empty. A load sends its request before it first waits, which is why requests can be indexed
 * right after the call.
 */
import { expect, test } from 'vitest'
import { type ListAnswer, RemoteList } from './remote-list'

interface Query {
  folder: string
  page: number
}
type Item = { id: number }

/** Each request waits until the test answers it. */
function listOfRequests() {
  const requests: { query: Query; answer: (ids: number[], total?: number) => void; fail: () => void }[] = []
  const ask = (query: Query) =>
    new Promise<ListAnswer<Item>>((resolve, reject) =>
      requests.push({
        query,
        answer: (ids, total = ids.length) => resolve({ items: ids.map((id) => ({ id })), total }),
        fail: () => reject(new Error('网络波动')),
      }),
    )
  const list = new RemoteList<Query, Item>({ folder: 'a', page: 1 }, ask)
  const shown = () => [list.state.query.folder, ...list.state.items.map(({ id }) => id)]
  return { list, requests, shown }
}

test('the place that was asked for last is shown, also when a quiet refresh comes in between', async () => {
  const { list, requests, shown } = listOfRequests()
  const first = list.load({ folder: 'b' })
  const refresh = list.load({}, { silent: true })
  // The refresh takes over the query still waiting, although the state still says 'a'.
  expect(requests[1]?.query.folder).toBe('b')
  requests[1]?.answer([2])
  await refresh
  requests[0]?.answer([1])
  await first
  expect(shown()).toEqual(['b', 2])
  // The refresh also inherits that the waiting load was not silent, so the visit goes from 0 to 1,
  // once.
  expect(list.state.visit).toBe(1)
})

test('after a failure nothing stands under a wrong heading', async () => {
  const { list, requests, shown } = listOfRequests()
  const run = async (load: Promise<string>) => {
    requests.at(-1)?.fail()
    return [await load, ...shown(), list.state.error]
  }
  const opened = list.load()
  requests[0]?.answer([1])
  await opened
  expect(await run(list.load({}, { silent: true }))).toEqual(['网络波动', 'a', 1, '网络波动'])
  // The state keeps the error of the refresh before; this failure is told only by what load
  // returns.
  expect(await run(list.load({ folder: 'b' }, { orStay: true }))).toEqual(['网络波动', 'a', 1, '网络波动'])
  expect(await run(list.load({ folder: 'b' }))).toEqual(['网络波动', 'b', '网络波动'])
})

test('when the last page has lost its entries, the one before it is shown', async () => {
  const { list, requests, shown } = listOfRequests()
  const load = list.load({ page: 3 })
  requests[0]?.answer([], 40)
  // 40 entries fill two pages of 20, so page 2 is asked for, but only once the empty answer has
  // been handled.
  await expect.poll(() => requests[1]?.query.page).toBe(2)
  requests[1]?.answer([20], 40)
  await load
  expect(shown()).toEqual(['a', 20])
})
