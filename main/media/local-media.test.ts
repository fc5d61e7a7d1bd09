import { mkdirSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import type { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { beforeEach, expect, test } from 'vitest'
import type { MediaAnswer } from '../../platform/desktop'
import { MemoryDesktop } from '../../platform/memory'
import { installDesktop } from '../core/desktop'
import { getCompositionFolder, isCompositionFilePath, toCompositionMediaUrl } from './composition-folder'
import {
  registerCompositionMediaProtocol,
  registerEasyMixMedia,
  registerEasyMixMediaProtocol,
  resolveEasyMixMediaPath,
} from './local-media'

let desktop: MemoryDesktop
const film = () => path.join(getCompositionFolder(), 'quorix-mix-3-1700000000000.mp4')
const bytesOf = async ({ body }: MediaAnswer) => (body ? [...(await buffer(body as Readable))] : undefined)

beforeEach(() => {
  desktop = new MemoryDesktop()
  installDesktop(desktop)
  registerCompositionMediaProtocol()
  registerEasyMixMediaProtocol()
  mkdirSync(getCompositionFolder())
  writeFileSync(
    film(),
    Uint8Array.from({ length: 100 }, (_, i) => i),
  )
})

test.each([
  ['bytes=0-1', 206, 0, 1],
  ['bytes=0-', 206, 0, 99],
  ['bytes=-10', 206, 90, 99],
  ['bytes=-500', 206, 0, 99],
  ['bytes=90-200', 206, 90, 99],
  ['bytes=0-1,5-9', 206, 0, 1],
  [undefined, 200, 0, 99],
  ['items=0-1', 200, 0, 99],
  ['bytes=-', 200, 0, 99],
])('range %s', async (range, status, start, end) => {
  const answer = await desktop.media(toCompositionMediaUrl(film()), range)
  expect(answer.status).toBe(status)
  expect(answer.headers).toEqual({
    'content-type': 'video/mp4',
    'content-length': String(end - start + 1),
    'accept-ranges': 'bytes',
    ...(status === 206 && { 'content-range': `bytes ${start}-${end}/100` }),
  })
  expect(await bytesOf(answer)).toEqual(Array.from({ length: end - start + 1 }, (_, i) => start + i))
})

test('ranges that can not be answered, and empty files', async () => {
  const ask = (range?: string) => desktop.media(toCompositionMediaUrl(film()), range)
  for (const range of ['bytes=100-', 'bytes=50-20', 'bytes=-0'])
    expect(await ask(range)).toEqual({ status: 416, headers: { 'content-range': 'bytes */100' } })
  truncateSync(film(), 0)
  expect(await ask('bytes=0-')).toMatchObject({ status: 416, headers: { 'content-range': 'bytes */0' } })
  expect(await ask()).toMatchObject({ status: 200, headers: { 'content-length': '0' } })
})

test('a file larger than memory is answered as a stream', async () => {
  truncateSync(film(), 8 * 2 ** 30)
  const { headers, body } = await desktop.media(toCompositionMediaUrl(film()), 'bytes=0-')
  expect(headers['content-length']).toBe(String(8 * 2 ** 30))
  for await (const piece of body as Readable) {
    expect(piece.length).toBeLessThan(2 ** 20)
    break
  }
  expect((await desktop.media(toCompositionMediaUrl(film()), undefined, 'HEAD')).body).toBeUndefined()
})

test('only films, covers and stills directly in the folder are served', async () => {
  const inside = (name: string) => path.join(getCompositionFolder(), name)
  const allowed = ['QUORIX-MIX-1-2-COVER.WEBP', 'quorix-frame-0123abcd.webp', `quorix-frame-${'a'.repeat(32)}.webp`]
  const refused = [
    'notes.txt',
    'sub/quorix-mix-1-2.mp4',
    '../quorix-mix-1-2.mp4',
    'quorix-frame-0123abc.webp',
    `quorix-frame-${'a'.repeat(33)}.webp`,
    'quorix-mix-1-2.mp4.exe',
  ]
  expect(allowed.map(inside).map(isCompositionFilePath)).toEqual([true, true, true])
  for (const name of refused) expect(() => toCompositionMediaUrl(inside(name))).toThrow('无效的本地成片路径')

  writeFileSync(inside('notes.txt'), 'secret')
  writeFileSync(path.join(desktop.folders.temporary, 'quorix-mix-1-2.mp4'), 'secret')
  const statuses = await Promise.all(
    [
      'quorix-media://composition/notes.txt',
      'quorix-media://composition/..%2Fquorix-mix-1-2.mp4',
      'quorix-media://other/quorix-mix-3-1700000000000.mp4',
      'quorix-media://composition/quorix-frame-0123abcd.webp',
      'quorix-media://composition/%zz',
    ].map(async (url) => (await desktop.media(url)).status),
  )
  expect(statuses).toEqual([404, 404, 404, 404, 400])
})

test('registered files are reached by their id alone', async () => {
  const [first, second] = ['a.mp3', "王 明's.webm"].map((name) => path.join(desktop.folders.userData, name))
  writeFileSync(first as string, 'one')
  writeFileSync(second as string, 'second')
  const url = registerEasyMixMedia('/my clip 1', first as string)
  expect(await desktop.media(url)).toMatchObject({ status: 200, headers: { 'content-type': 'audio/mpeg' } })
  expect(registerEasyMixMedia('/my clip 1', second as string)).toBe(url)
  expect(resolveEasyMixMediaPath(url)).toBe(second)
  expect(await desktop.media(url, 'bytes=0-2')).toMatchObject({
    status: 206,
    headers: { 'content-type': 'video/webm', 'content-range': 'bytes 0-2/6' },
  })
  rmSync(second as string)
  expect((await desktop.media(url)).status).toBe(404)
  expect(resolveEasyMixMediaPath(url)).toBeUndefined()
  expect((await desktop.media('quorix-easy://asset/unknown')).status).toBe(404)
  expect(() => registerEasyMixMedia('x', first as string)).not.toThrow()
  for (const [id, file] of [
    ['', first],
    ['x', ''],
    ['x', second],
  ])
    expect(() => registerEasyMixMedia(id as string, file as string)).toThrow('无效的本地媒体路径')
})
