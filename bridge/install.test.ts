/*
 * Checks the kept push behind tasks.onUpdate against a fake platform. The fake records the
 * callback that the bridge subscribes, so the test can play the main side and send changes by
 * hand, while invoke answers the whole list. The steps build on each other, so their order
 * matters.
 */
import { expect, test, vi } from 'vitest'
import type { BackgroundTask } from '../common/records/cloud'
import type { PageBridge } from '../platform/page-bridge'
import { installBridge } from './install'
import type { Bridge } from './objects'

const task = (id: string, percent = 0) => ({ id, percent }) as BackgroundTask

test('the page keeps the task list: listeners get it whole although only changes travel', async () => {
  let onMain = [task('b'), task('a')]
  // Replaced once the bridge subscribes; until then a push does nothing.
  let push: (payload: unknown) => void = () => undefined
  // The clone keeps the page's copy apart from onMain, as a real channel would.
  const invoke = vi.fn(async () => structuredClone(onMain))
  const stopped = vi.fn()
  const platform = {
    system: 'linux',
    invoke,
    on: (_event, callback) => {
      push = callback
      return stopped
    },
  } as Partial<PageBridge>
  const page = {} as Bridge
  installBridge(platform as PageBridge, page)
  const seen: string[] = []
  const stop = page.tasks.onUpdate((tasks) => seen.push(tasks.map(({ id, percent }) => `${id}${percent}`).join(' ')))

  const change = async (ids: string[] | undefined, ...tasks: BackgroundTask[]) => {
    // With ids, the list is rebuilt in their order and changed tasks win over held ones; without
    // ids it stays as it was.
    onMain = ids ? ids.map((id) => [...tasks, ...onMain].find((one) => one.id === id) ?? task(id)) : onMain
    push({ tasks, ids })
    // Lets the promise of a pending request settle before the next change; changes that come while
    // one is pending are dropped.
    await new Promise((resolve) => setTimeout(resolve))
  }
  // Nothing is kept yet, so this change makes the page ask for the whole list.
  await change(undefined, task('a', 0))
  await change(undefined, task('a', 5))
  await change(['c', 'b', 'a'], task('c'))
  // Ids that are left out drop their tasks: b and a go, c stays.
  await change(['c'], task('c', 9))
  expect(seen).toEqual(['b0 a0', 'b0 a5', 'c0 b0 a5', 'c9'])
  // Only the first change asked; the other three were merged.
  expect(invoke).toHaveBeenCalledTimes(1)

  // A task that the page never heard of: it asks for everything.
  onMain = [task('d', 1), task('c', 9)]
  await change(undefined, task('d', 1))
  expect(seen.at(-1)).toBe('d1 c9')
  expect(invoke).toHaveBeenCalledTimes(2)
  stop()
  // The last listener is gone, so the platform subscription ends too.
  expect(stopped).toHaveBeenCalledTimes(1)
})
