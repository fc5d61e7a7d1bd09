import { afterEach, expect, test, vi } from 'vitest'
import { type BusinessQuery, chosenTasks, listBusinessOutputs } from './business-outputs'

afterEach(() => vi.unstubAllGlobals())

const QUERY: BusinessQuery = { view: 'remix', aiGenType: 4, recycled: false, projectId: 0, page: 1 }
const film = (id: number) => ({ id, name: `${id}.mp4`, url: `http://media/${id}`, extension: 'mp4' })
const exports = [
  { taskId: 7, items: [{ exportId: 1, resultFile: film(1) }, { exportId: 2 }, { exportId: 3, resultFile: film(3) }] },
  // Its number is that of the first export above.
  { taskId: 1, items: [] },
]

test.each([
  ['listed at once', { listTaskExportsBatch: async () => exports }],
  [
    'listed one by one where the service knows no other way',
    {
      listTaskExportsBatch: () => Promise.reject(new Error('404')),
      listTaskExports: async (id: number) => exports.find(({ taskId }) => taskId === id)?.items,
    },
  ],
])('films stand for their task; %s', async (_, remix) => {
  const works = [
    { taskId: 7, title: '精华' },
    { taskId: 1, title: '口红' },
  ]
  vi.stubGlobal('window', { remix: { ...remix, listWorks: async () => ({ items: works, total: 2 }) } })
  const { items, total } = await listBusinessOutputs(QUERY)
  expect([items.map(({ name }) => name), total]).toEqual([['1.mp4', '3.mp4'], 2])
  expect(chosenTasks(items.slice(0, 1))).toEqual({ business: 'remix', taskIds: [7], outputs: 2 })

  const binned = await listBusinessOutputs({ ...QUERY, recycled: true })
  expect(binned.items.map(({ name }) => name)).toEqual(['1.mp4', '3.mp4', '口红'])
  expect(new Set(binned.items.map(({ id }) => id)).size).toBe(3)
})
