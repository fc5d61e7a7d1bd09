import path from 'node:path'
import { expect, test } from 'vitest'
import type { LibraryQuery } from '../../../common/records/cloud'
import { openTestApplication } from '../../testing/test-application'
import { clip } from '../../testing/test-clips'
import { registerLibraryIpc } from './library-ipc'
import { registerProductsIpc } from './products-ipc'
import { registerStickerIpc } from './sticker-ipc'

const { folder, backend, desktop } = await openTestApplication()
registerLibraryIpc()
registerStickerIpc()
registerProductsIpc()

// biome-ignore lint/suspicious/noExplicitAny: each member answers a record of its own
const ask = (channel: string, request?: unknown) => desktop.invoke(channel, request) as Promise<any>
const list = (query: LibraryQuery) => ask('library:list', query)

test('the music catalogue is asked for once, and again after a failure', async () => {
  const path = '/api/bgm/list'
  backend.force({ path, answer: { refuse: { code: 500, msg: '曲库维护中' } }, times: 2 })
  expect(await list({ kind: 'music' })).toEqual({ ok: false, error: '曲库维护中' })
  const { page, tagLabels } = await list({ kind: 'music', tag: '全部', page: 3, pageSize: 2 })
  expect(page.total).toBe(page.items.length)
  expect(page.total).toBeGreaterThan(2)
  const [track] = page.items
  expect(track).toMatchObject({
    id: expect.stringMatching(/^bgm-\d+$/),
    file: track.preview,
    duration: expect.any(Number),
  })

  backend.force({ path, answer: { refuse: { code: 500 } } })
  const [tag] = tagLabels
  const tagged = (await list({ kind: 'music', mood: tag, tag: '没有' })).page.items
  expect(tagged.length).toBeGreaterThan(0)
  expect(tagged.length).toBeLessThan(page.total)
  expect((await list({ kind: 'music', keyword: ` ${track.name} ` })).page.items).toEqual([track])
  expect((await list({ kind: 'other' as 'music' })).page).toMatchObject({ items: [], total: 0 })
})

test('films of the drive, uploaded from here and listed behind their folders', async () => {
  const [project] = (await list({ kind: 'materials' })).page.items
  expect(project).toMatchObject({ id: expect.stringMatching(/^folder-\d+$/), meta: '文件夹' })
  const folderId = Number(project.id.replace('folder-', ''))
  expect(await ask('library:upload', {})).toEqual({ ok: true, canceled: true })
  desktop.answers.openFiles = [await clip('hdr.mp4'), path.join(folder, '没有.mp4')]
  const uploaded = await ask('library:upload', { parentId: folderId })
  const { materialId } = uploaded
  expect(uploaded).toEqual({
    ...{ ok: true, canceled: false, materialId: expect.any(String), filename: 'hdr.mp4' },
    ...{ errors: ['没有.mp4：本地文件不存在'], tonemapped: ['hdr.mp4'] },
  })
  expect(desktop.payloads('library:uploaded')).toEqual([{ materialId, filename: 'hdr.mp4' }])
  desktop.answers.openFiles = [path.join(folder, '没有.mp4')]
  expect(await ask('library:upload')).toMatchObject({ ok: false, error: '没有.mp4：本地文件不存在', tonemapped: [] })

  await ask('library:createFolder', { kind: 'materials', parentId: folderId, name: '甲' })
  const { items } = (await list({ kind: 'materials', folderId })).page
  const film = items.at(-1)
  expect(items.at(-2)).toMatchObject({ name: '甲', meta: '文件夹' })
  expect(film).toMatchObject({ id: materialId, meta: '180×320 · MP4', spriteSheetUrls: [film.preview] })
  expect((await list({ kind: 'materials', folderId, keyword: '甲乙' })).page.items).toEqual([])
  expect(await ask('library:batchDelete', { ids: [materialId, items.at(-2).id] })).toEqual({ ok: true, affected: 2 })
  expect(await ask('library:restore', { id: materialId })).toEqual({ ok: true, affected: 1 })
  expect((await ask('library:folders', { kind: 'my-music' })).folders[0].children[0].uploadType).toBe(4)
})

test('stickers are remembered for each category; there are no products', async () => {
  const { categories } = await ask('sticker:categories')
  const query = { sourceCategoryId: categories[0].sourceCategoryId }
  const first = await ask('sticker:assets', query)
  expect(first).toMatchObject({ ok: true, total: first.stickers.length })
  backend.force({ path: '/api/sticker/assets', answer: { refuse: { code: 500, msg: '维护中' } } })
  expect(await ask('sticker:assets', query)).toEqual(first)
  expect(await ask('sticker:assets', { sourceCategoryId: 0 })).toEqual({ ok: false, error: '分类无效' })
  expect(await ask('products:list')).toEqual({ ok: true, items: [], unsupported: true, message: '商品功能暂未开放' })
  expect(await ask('products:preview')).toEqual({ ok: false, error: '商品功能暂未开放' })
})
