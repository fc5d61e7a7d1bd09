import { copyFileSync, readdirSync } from 'node:fs'
import path from 'node:path'
import { beforeAll, expect, test } from 'vitest'
import type { EasyMixLocalVideo } from '../../../common/records/cloud'
import type { MemoryDesktop } from '../../../platform/memory'
import { resolveEasyMixMediaPath } from '../../media/local-media'
import { clip, clipFolder, freshDesktop } from '../../testing/test-clips'
import { sendThrough } from '../../testing/test-session'
import { registerEasyMixIpc } from './easy-mix-ipc'

let desktop: MemoryDesktop
beforeAll(() => {
  desktop = freshDesktop()
  registerEasyMixIpc(sendThrough(desktop))
})
// biome-ignore lint/suspicious/noExplicitAny: each member answers a record of its own
const ask = (member: string, request?: unknown) => desktop.invoke(`easyMix:${member}`, request) as Promise<any>
const kept = (area: string) => readdirSync(path.join(desktop.folders.userData, area))

test('a local video plays in the pages, with a cover that is made once', async () => {
  const source = await clip('plain.mp4')
  const { video } = (await ask('prepareLocalVideo', { id: 'a/1', path: source })) as { video: EasyMixLocalVideo }
  expect(video).toMatchObject({ id: 'a/1', path: source, name: 'plain', width: 180, height: 320, spriteReady: false })
  expect(video.durationSeconds).toBeCloseTo(1, 0)
  expect(resolveEasyMixMediaPath(video.playUrl)).toBe(source)
  expect(await desktop.media(video.coverUrl ?? '', undefined, 'HEAD')).toMatchObject({ status: 200 })
  await ask('prepareLocalVideo', { id: '2', path: source })
  expect(kept('easy-mix-covers')).toHaveLength(1)

  const { spriteUrl, indexJson } = await ask('buildSprites', { id: 'a/1', path: source })
  expect(JSON.parse(indexJson).images).toEqual([spriteUrl])
  expect(spriteUrl).toBe('quorix-easy://asset/a%2F1-sprite-0')
  expect(await desktop.media(spriteUrl, undefined, 'HEAD')).toMatchObject({ status: 200 })
})

test('what has no picture still plays, what is missing does not', async () => {
  const sound = await clip('sound.wav')
  const { video } = await ask('prepareLocalVideo', { id: '3', path: sound })
  expect(video).toMatchObject({ width: 0, height: 0, durationSeconds: 3 })
  expect(video).not.toHaveProperty('coverUrl')
  const missing = path.join(clipFolder, 'missing.mp4')
  expect(await ask('prepareLocalVideo', { id: '', path: sound })).toEqual({ ok: false, error: '参数无效' })
  expect(await ask('prepareLocalVideo', { id: '3', path: missing })).toEqual({ ok: false, error: '无法读取视频' })
  expect(await ask('registerLocalMedia', { id: '3', path: missing })).toEqual({ ok: false, error: '本地文件不存在' })
  expect(await ask('registerLocalMedia', { id: '3', path: sound })).toMatchObject({ ok: true, durationSeconds: 3 })
  expect(await ask('probeLocalVideoPaths', { paths: [sound, missing] })).toMatchObject({
    failed: 1,
    videos: [{ name: 'sound' }],
  })
  expect(await ask('pickLocalVideos')).toEqual({ ok: true, videos: [] })
})

test('background music becomes an MP3 that stays, the same for the same file', async () => {
  expect(await ask('pickAvFile', { title: '选择' })).toEqual({ ok: true, file: null })
  expect(await ask('importBgmFromLocal', { path: '', name: '' })).toEqual({ ok: false, error: '未选择文件' })
  const song = path.join(clipFolder, '夏天.mp3')
  copyFileSync(await clip('song.mp3'), song)
  const first = await ask('importBgmFromLocal', { path: song, name: '夏天.mp3' })
  expect(first).toMatchObject({ ok: true, name: '夏天', durationSeconds: expect.closeTo(1, 0) })
  expect(resolveEasyMixMediaPath(first.playUrl)).toBe(first.path)
  expect(await ask('importBgmFromLocal', { path: song, name: '夏天.mp3' })).toEqual(first)
  expect((await ask('importBgmFromLocal', { path: await clip('plain.mp4'), name: '' })).name).toBe('plain')
  expect(await ask('importBgmFromLocal', { path: await clip('silent.mov'), name: '' })).toMatchObject({ ok: false })
  expect(kept('easy-mix-audio')).toHaveLength(2)
  expect(desktop.payloads('easyMix:audioImportProgress').at(-1)).toMatchObject({ phase: 'extract', percent: 10 })
})
