import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CloudItem } from '../../../common/records/cloud'
import {
  FOLDER_PREVIEW_CACHE_SIZE,
  FOLDER_PREVIEW_TTL_MS,
  fetchFolderPreview,
  folderPreviewCoverCount,
  folderPreviewFromItem,
  needsFolderPreview,
} from './folder-preview'

const folder = (id: number, fields: Partial<CloudItem> = {}): CloudItem => ({
  id,
  name: `f${id}`,
  folder: true,
  parentId: 0,
  uploadType: 1,
  ...fields,
})
const file = (id: number, fields: Partial<CloudItem>): CloudItem => folder(id, { folder: false, ...fields })

const browse = vi.fn()
beforeEach(() => {
  vi.useFakeTimers()
  browse.mockReset().mockResolvedValue({ ok: true, data: { items: [], fileCount: 0 } })
  vi.stubGlobal('window', { cloud: { browse } })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('what a folder knows of itself', () => {
  expect([0, 4, 5, 9, 10, undefined].map(folderPreviewCoverCount)).toEqual([3, 3, 4, 4, 5, 3])
  const covers = { previewCovers: [' a ', '', 'b'], previewCoverFormats: [10, 20] }
  expect(folderPreviewFromItem(folder(1, { ...covers, childFileCount: 12 }))).toEqual({
    covers: ['a', 'b'],
    coverFormats: [10, 0],
    fileCount: 12,
  })
  expect(folderPreviewFromItem(folder(1))).toBeUndefined()
  const needs = [12, 5, undefined].map((childFileCount) => needsFolderPreview(folder(1, { ...covers, childFileCount })))
  expect([...needs, needsFolderPreview(folder(1)), needsFolderPreview(file(1, {}))]).toEqual([
    false,
    true,
    false,
    true,
    false,
  ])
})

test('a preview is made from the listing, fetched once and kept for five minutes', async () => {
  const items = [
    file(1, { coverUrl: 'cover', fileFormat: 10 }),
    file(2, { url: 'picture', fileFormat: 20 }),
    file(3, { url: 'song', fileFormat: 30 }),
    folder(4, { previewCovers: ['nested'], childFileCount: 6 }),
  ]
  browse.mockResolvedValue({ ok: true, data: { items, fileCount: 3 } })
  const [first, second] = await Promise.all([fetchFolderPreview(folder(10)), fetchFolderPreview(folder(10))])
  expect(first).toEqual({
    covers: ['cover', 'picture', 'nested'],
    coverFormats: [10, 20, 0],
    fileCount: 9,
    audioCount: 1,
    imageCount: 1,
  })
  expect(second).toBe(first)
  await fetchFolderPreview(folder(10))
  expect(browse).toHaveBeenCalledTimes(1)
  await fetchFolderPreview(folder(10, { updateTime: 'later' }))
  vi.advanceTimersByTime(FOLDER_PREVIEW_TTL_MS)
  await fetchFolderPreview(folder(10))
  expect(browse).toHaveBeenCalledTimes(3)
})

test('three folders are listed at once, the others wait their turn, failures included', async () => {
  const replies: (() => void)[] = []
  browse.mockImplementation(
    () =>
      new Promise((resolve, reject) =>
        replies.push(() => (replies.length % 2 ? resolve({ ok: false, error: 'no' }) : reject(new Error('gone')))),
      ),
  )
  const previews = Promise.all(Array.from({ length: 5 }, (_, index) => fetchFolderPreview(folder(20 + index))))
  await vi.advanceTimersByTimeAsync(0)
  expect(browse).toHaveBeenCalledTimes(3)
  replies[0]?.()
  await vi.advanceTimersByTimeAsync(0)
  expect(browse).toHaveBeenCalledTimes(4)
  for (let index = 1; index < 5; index++) {
    replies[index]?.()
    await vi.advanceTimersByTimeAsync(0)
  }
  expect((await previews).map((preview) => preview.fileCount)).toEqual([0, 0, 0, 0, 0])
  browse.mockResolvedValue({ ok: true, data: { items: [], fileCount: 2 } })
  expect((await fetchFolderPreview(folder(20))).fileCount).toBe(2)
})

test('the folder that was not looked at for longest is forgotten first', async () => {
  const visit = async (id: number) => fetchFolderPreview(folder(1000 + id))
  for (let id = 0; id < FOLDER_PREVIEW_CACHE_SIZE; id++) await visit(id)
  await visit(0)
  await visit(FOLDER_PREVIEW_CACHE_SIZE)
  browse.mockClear()
  await visit(0)
  expect(browse).not.toHaveBeenCalled()
  await visit(1)
  expect(browse).toHaveBeenCalledTimes(1)
})
