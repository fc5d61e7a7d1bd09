/*
 * Drives the provider of the works list as a view would, against a service that lives in memory. A
 * component without output copies the context into `works` on each render, and the tests call its
 * methods and press the buttons of the dialogs in the document. Renaming and deleting alter
 * `stored`, so that the next listing shows them. Time is faked, which makes the delays of refresh
 * and search exact.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { RemixWork, WorksPage, WorksQuery } from '../../../../common/records/remix'
import { type FakeBridge, installFakeBridge } from '../../../testing/fake-bridge'
import { type Mounted, mount, settled } from '../../../testing/mount'
import { requestHomeWorksRefresh } from '../../../workbench/home-works-refresh'
import { type RemixExportWorks, RemixExportWorksProvider, useRemixExportWorks } from './works-provider'

/** What the service holds, newest first. */
let stored: RemixWork[]
/**
 * Replaced with each render, so a test has to read it anew after a change.
 */
let works: RemixExportWorks
let bridge: FakeBridge
let view: Mounted

/**
 * A higher id is one second newer per step, so newest first means descending ids.
 */
const work = (taskId: number): RemixWork => ({
  taskId,
  taskTitle: `作品 ${taskId}`,
  sourceType: 2,
  updateTime: new Date(1e12 + taskId * 1000).toISOString(),
})
const listed = ({ catalogId = 0, keyword = '', page = 1, size = 20 }: WorksQuery): WorksPage => {
  // Project 0 stands for all, 5 holds every stored work, and any other is empty.
  const found = stored.filter((item) => (item.taskTitle ?? '').includes(keyword) && (!catalogId || catalogId === 5))
  const totalPages = Math.ceil(found.length / size)
  return { items: found.slice((page - 1) * size, page * size), page, total: found.length, totalPages }
}
const listWorks = vi.fn(async (query: WorksQuery) => listed(query))
const renameTask = vi.fn(async ({ taskId, title }: { taskId: number; title: string }) => {
  stored = stored.map((item) => (item.taskId === taskId ? { ...item, taskTitle: title } : item))
  return { ok: true as const }
})
const batchDeleteTasks = vi.fn(async (ids: number[]) => {
  stored = stored.filter(({ taskId }) => !ids.includes(taskId))
  return { ok: true as const }
})

function Reader() {
  works = useRemixExportWorks()
  return null
}
const open = (aggregateAll: boolean) => {
  view = mount(
    <RemixExportWorksProvider aggregateAll={aggregateAll}>
      <Reader />
    </RemixExportWorksProvider>,
  )
}
const press = (name: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)?.click()
const shown = () => works.items.map(({ taskId }) => taskId)

beforeEach(() => {
  vi.useFakeTimers()
  stored = Array.from({ length: 50 }, (_, index) => work(50 - index))
  bridge = installFakeBridge({ remix: { listWorks, renameTask, batchDeleteTasks } })
})
afterEach(() => {
  view.unmount()
  bridge.remove()
  vi.clearAllMocks()
  vi.useRealTimers()
})

test('a work of the first page that is deleted leaves the list, also when more pages are shown', async () => {
  open(true)
  await settled()
  void works.loadMore()
  await settled()
  expect(shown()).toHaveLength(40)

  works.openTaskDelete(work(50))
  await settled()
  press('确认删除')
  await settled()
  // The reload asks for 40 works at once, so 10 moves up to fill the gap that 50 left.
  expect(shown()).toEqual(Array.from({ length: 40 }, (_, index) => 49 - index))
  expect(works.total).toBe(49)
  expect(document.querySelector('[role=dialog]')).toBeNull()
})

test('a rename asks nobody for the same name, and keeps its dialog when it fails', async () => {
  open(true)
  await settled()
  const save = async (name: string) => {
    await userEvent.fill(document.querySelector('[role=dialog] input') as HTMLInputElement, name)
    press('保存')
    await settled()
    return document.querySelector('[role=dialog]') === null
  }
  works.openTaskRename(work(50))
  await settled()
  // The extension is cut off, which leaves the title as it was.
  expect(await save('作品 50.mp4')).toBe(true)
  expect(renameTask).not.toHaveBeenCalled()

  works.openTaskRename(work(50))
  await settled()
  renameTask.mockRejectedValueOnce(new Error('名称含有敏感词'))
  // The rejection serves one call. The second save finds the input still there and succeeds; the
  // slash never gets into the field's value.
  expect(await save('春/季')).toBe(false)
  expect(await save('春/季')).toBe(true)
  expect(renameTask).toHaveBeenLastCalledWith({ taskId: 50, title: '春季' })
  expect(works.items[0]?.taskTitle).toBe('春季')
})

test('a refresh asks at once and four times more; another one begins anew', async () => {
  open(true)
  await settled()
  listWorks.mockClear()
  requestHomeWorksRefresh()
  await vi.advanceTimersByTimeAsync(100)
  stored = [work(51), ...stored]
  requestHomeWorksRefresh()
  await vi.advanceTimersByTimeAsync(6000)
  // The first refresh asks once, and its timers are cancelled after 100 ms, before the earliest at
  // 300. The second asks at once and four times more, the last after 5000 ms: 1 + 1 + 4.
  expect(listWorks).toHaveBeenCalledTimes(6)
  await settled()
  expect(shown()[0]).toBe(51)

  listWorks.mockRejectedValueOnce(new Error('fetch failed'))
  window.dispatchEvent(new Event('focus'))
  await settled()
  // A refresh on focus is silent: when it fails, the list stays and no error shows.
  expect(works.error).toBe('')
  expect(shown()).toHaveLength(20)
})

test('without a project nothing is asked for; a slow answer never shows under another one', async () => {
  open(false)
  await settled()
  expect(listWorks).not.toHaveBeenCalled()

  let answerLate = (_page: WorksPage) => {}
  // Holds back the answer for project 5 until project 6 has had its own.
  listWorks.mockImplementationOnce(() => new Promise((resolve) => (answerLate = resolve)))
  works.setCatalogId(5)
  await settled()
  works.setCatalogId(6)
  await settled()
  // These 20 works belong to an outdated request and must be dropped.
  answerLate(listed({ catalogId: 5 }))
  await settled()
  expect(works).toMatchObject({ items: [], total: 0, loading: false, error: '' })
})

test('a search waits for the typing to pause, and its failure leaves nothing of the former one', async () => {
  open(true)
  await settled()
  listWorks.mockClear()
  listWorks.mockRejectedValueOnce(new Error('服务繁忙'))
  for (const keyword of ['作', '作品', ' 作品 4 ']) {
    works.setKeyword(keyword)
    await vi.advanceTimersByTimeAsync(100)
  }
  // Each keyword comes 100 ms after the one before and starts the wait again, so the two earlier
  // ones are never sent.
  expect(listWorks).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(300)
  await settled()
  expect(listWorks).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ keyword: '作品 4', page: 1 }))
  // A failed request for a new filter clears the items; a failed reload of the same filter would
  // keep them.
  expect(works).toMatchObject({ items: [], error: '服务繁忙', loading: false })
  void works.reload()
  await settled()
  // The keyword matches 40 to 49 and 4 itself, eleven works in all.
  expect(shown()).toEqual([49, 48, 47, 46, 45, 44, 43, 42, 41, 40, 4])
})
