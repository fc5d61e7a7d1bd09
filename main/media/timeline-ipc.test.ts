import { existsSync, mkdirSync, readdirSync, readFileSync, utimesSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { MemoryDesktop } from '../../platform/memory'
import { freshDesktop, phoneClip } from '../testing/test-clips'
import { getCompositionFolder, toCompositionMediaUrl } from './composition-folder'
import { copyIntoFolder, createUniqueFolder, sanitizeFilename } from './export-files'
import { registerEasyMixMedia } from './local-media'
import { registerMaterialCoverIpc } from './material-covers'
import { registerOssMediaBypass } from './storage-headers'
import { registerTimelineRenderIpc } from './timeline-ipc'
import { removeAbandonedWork } from './work-folders'

let desktop: MemoryDesktop
let chosen: string
const inFolder = (name: string) => path.join(getCompositionFolder(), name)
const ask = (action: string, request: unknown) => desktop.invoke(`timeline:${action}`, request)

/** A rendered film, its cover, and what its render left behind. */
function film(index: number): string {
  const file = inFolder(`quorix-mix-${index}-1700.mp4`)
  writeFileSync(file, `film ${index}`)
  writeFileSync(inFolder(`quorix-mix-${index}-1700-cover.webp`), 'cover')
  mkdirSync(inFolder(`.quorix-subtitles-${index}-1700`))
  return file
}

beforeEach(() => {
  desktop = freshDesktop()
  registerTimelineRenderIpc()
  registerMaterialCoverIpc()
  mkdirSync(getCompositionFolder())
  chosen = path.join(desktop.folders.userData, '我的 成片')
  mkdirSync(chosen)
})

test('choosing the export folder', async () => {
  const { downloads } = desktop.folders
  expect(await ask('export-directory', { pick: false, defaultPath: chosen })).toEqual({
    ok: true,
    directory: downloads,
  })
  const closed = { ok: false, cancelled: true }
  expect(await ask('export-directory', { pick: true, defaultPath: ' ' })).toEqual({ ...closed, directory: downloads })
  expect(await ask('export-directory', { pick: true, defaultPath: chosen })).toEqual({ ...closed, directory: chosen })
  desktop.answers.chooseFolder = chosen
  expect(await ask('export-directory', { pick: true })).toEqual({ ok: true, directory: chosen })
})

test('copies and moves never replace a file of the user', async () => {
  desktop.answers.chooseFolder = chosen
  writeFileSync(path.join(chosen, 'a_b.mp4'), 'mine')
  const file = film(1)
  const foreign = path.join(desktop.folders.userData, 'quorix-mix-1-1.mp4')
  const files = [{ filePath: file, filename: 'a/b.mp4' }, { filePath: foreign }]
  expect(await ask('download-compositions', { files })).toEqual({
    ok: true,
    exported: 1,
    directory: chosen,
    failures: [],
  })
  expect(await ask('download-compositions', { files, move: true })).toMatchObject({ ok: true, exported: 1 })
  const read = (name: string) => readFileSync(path.join(chosen, name), 'utf8')
  expect(['a_b.mp4', 'a_b-2.mp4', 'a_b-3.mp4'].map(read)).toEqual(['mine', 'film 1', 'film 1'])
  expect(readdirSync(chosen)).toHaveLength(3)
  expect([existsSync(file), existsSync(inFolder('quorix-mix-1-1700-cover.webp'))]).toEqual([false, false])
  expect(desktop.payloads('timeline:download-progress')).toEqual([
    { completed: 1, total: 1 },
    { completed: 1, total: 1 },
  ])
})

test('several films go into a new folder; one that fails does not stop the rest', async () => {
  desktop.answers.chooseFolder = chosen
  const files = [{ filePath: inFolder('quorix-mix-8-1.mp4') }, { filePath: film(2) }, { filePath: film(3) }]
  const answer = (await ask('download-compositions', { files })) as { directory: string }
  expect(answer).toMatchObject({ ok: false, exported: 2, error: '1 条拷贝失败' })
  expect(answer).toMatchObject({
    failures: [{ filename: 'quorix-mix-8-1.mp4', error: '本地文件不存在' }],
  })
  expect(path.basename(answer.directory)).toMatch(/^混剪成片-\d{8}-\d{6}$/)
  expect(readdirSync(answer.directory)).toEqual(['quorix-mix-2-1700.mp4', 'quorix-mix-3-1700.mp4'])
  desktop.answers.chooseFolder = undefined
  expect(await ask('download-compositions', { files })).toEqual({ ok: false, cancelled: true })
  expect(await ask('download-compositions', { files: [] })).toEqual({ ok: false, error: '没有可下载的成片' })
})

test('saving under a confirmed name replaces that file, and only with a whole one', async () => {
  const target = path.join(chosen, 'film.mp4')
  writeFileSync(target, 'old')
  expect(await ask('save-composition', { filePath: film(4) })).toEqual({ ok: false, cancelled: true })
  desktop.answers.chooseSavePath = target
  await expect(ask('save-composition', { filePath: `file://${inFolder('quorix-mix-9-1.mp4')}` })).rejects.toThrow(
    '本地文件不存在',
  )
  expect([readFileSync(target, 'utf8'), readdirSync(chosen)]).toEqual(['old', ['film.mp4']])
  const filePath = inFolder('quorix-mix-4-1700.mp4')
  expect(await ask('save-composition', { filePath })).toEqual({ ok: true, filePath: target })
  expect(readFileSync(target, 'utf8')).toBe('film 4')
  expect(await ask('save-composition', { filePath: target })).toEqual({ ok: false, error: '无效的本地成片路径' })
})

test('cleaning up touches nothing but films', async () => {
  const own = path.join(chosen, 'quorix-mix-1-1.mp4')
  writeFileSync(own, 'mine')
  const filePaths = [film(5), inFolder('quorix-mix-6-1.mp4'), own, `${getCompositionFolder()}/../x`, 7]
  expect(await ask('cleanup-compositions', { filePaths })).toEqual({ ok: true, removed: 2 })
  expect([readdirSync(getCompositionFolder()), existsSync(own)]).toEqual([[], true])
})

test('the next start clears what rendered films have left, but no stills', async () => {
  film(8)
  const stills = ['quorix-frame-0123456789.webp', 'quorix-frame-9876543210.webp'].map(inFolder)
  for (const still of stills) writeFileSync(still, 'still')
  const longAgo = Date.now() / 1000 - 4 * 24 * 3600
  utimesSync(stills[1] as string, longAgo, longAgo)
  await removeAbandonedWork()
  expect(readdirSync(getCompositionFolder())).toEqual(['quorix-frame-0123456789.webp'])
})

test('opening and caching', async () => {
  const file = film(7)
  expect(await ask('open-path', { path: ` ${file} ` })).toEqual({ ok: true })
  expect(await ask('open-path', { path: chosen })).toEqual({ ok: true })
  expect(desktop.opened).toEqual([file, chosen])
  expect(await ask('open-path', { path: '' })).toEqual({ ok: false, error: '路径无效' })
  expect(await ask('open-path', { path: `${file}.x` })).toEqual({ ok: false, error: '路径不存在' })
  desktop.openPath = () => Promise.reject(new Error('no file manager'))
  expect(await ask('open-path', { path: chosen })).toEqual({ ok: false, error: 'no file manager' })
  writeFileSync(path.join(chosen, 'a'), '')
  expect(await ask('open-path', { path: chosen })).toEqual({ ok: true })
  expect(desktop.opened.at(-1)).toBe(path.join(chosen, 'a'))

  for (const url of [file, toCompositionMediaUrl(file), registerEasyMixMedia('own', file)])
    expect(await ask('cache-media', { materialId: '1', url })).toEqual({
      ok: true,
      filePath: file,
      cached: true,
      sizeBytes: 6,
    })
  expect(await ask('cache-media', { materialId: '1' })).toEqual({ ok: false, error: '素材缓存参数不完整' })
  const items = Array.from({ length: 2001 }, (_, id) => ({ id: String(id) }))
  expect(((await ask('check-media', { items })) as { items: unknown[] }).items).toHaveLength(2000)
})

test('stills of materials: one for each file and time, whoever asks', async () => {
  const url = await phoneClip()
  const items = [
    { key: 'a', url, atSeconds: 1.001 },
    { key: 'b', url, atSeconds: 1.004 },
    { key: 'c', url: 'ftp://a.test/x' },
    { key: 'd' },
  ]
  const answer = (await ask('material-covers', { items })) as { frames: { key: string; coverUrl: string }[] }
  expect(answer).toMatchObject({ ok: true, failures: [{ key: 'c', error: '素材地址必须是本地文件或 HTTP(S) 地址' }] })
  const [a, b] = answer.frames.sort((x, y) => x.key.localeCompare(y.key))
  expect([a?.key, b?.key, a?.coverUrl]).toEqual(['a', 'b', b?.coverUrl])
  expect(a?.coverUrl).toMatch(/^quorix-media:\/\/composition\/quorix-frame-[\da-f]{24}\.webp$/)
  expect(readdirSync(getCompositionFolder())).toEqual([path.basename(a?.coverUrl ?? '')])

  const many = Array.from({ length: 30 }, (_, index) => ({ key: String(index), url: 'ftp://a.test/x' }))
  expect(((await ask('material-covers', { items: many })) as { failures: unknown[] }).failures).toHaveLength(24)
  expect(await ask('material-covers', {})).toEqual({ ok: true, frames: [], failures: [] })
})

test('headers of the object storage', () => {
  registerOssMediaBypass([])
  registerOssMediaBypass(['storage.test'])
  expect(desktop.headerRules.map(({ patterns }) => patterns)).toEqual([['*://*.storage.test/*']])
  const { request, response } = desktop.headerRules[0]?.rules ?? expect.fail()
  expect(request({ origin: 'x', Referer: 'http://localhost:5173/a', Accept: '*' })).toEqual({ Accept: '*' })
  expect(request({ Origin: 'x', referer: 'https://localhost.test/' })).toEqual({ referer: 'https://localhost.test/' })
  const answered = response({
    ...{
      'content-disposition': 'attachment',
      'X-Oss-Force-Download': 'true',
      'access-control-allow-origin': 'http://a',
    },
    ...{ 'content-length': '7' },
  })
  expect(answered).toEqual({
    'content-length': '7',
    'Content-Disposition': 'inline',
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Methods': 'GET,HEAD,OPTIONS',
    'Access-Control-Allow-Headers': '*',
    'Access-Control-Expose-Headers': 'Content-Length,Content-Range,Accept-Ranges,ETag',
  })
})

test('names and folders', async () => {
  const names = ['a/\\:b?.mp4', ' x ', '..', ' . ', '', '???']
  expect(names.map(sanitizeFilename)).toEqual(['a_b_.mp4', 'x', '_', '_', 'quorix-mix.mp4', '_'])
  expect(await createUniqueFolder(chosen)).toBe(`${chosen}-2`)
  expect(await createUniqueFolder(chosen)).toBe(`${chosen}-3`)
  const copies = await Promise.all([film(1), film(2), film(3)].map((file) => copyIntoFolder(file, chosen, 'same.mp4')))
  expect(copies.map((file) => path.basename(file)).sort()).toEqual(['same-2.mp4', 'same-3.mp4', 'same.mp4'])
})
