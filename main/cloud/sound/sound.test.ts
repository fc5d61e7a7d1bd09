import { copyFileSync, existsSync, mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import type { PhaseProgress } from '../../../common/records/core'
import { runFfmpegBuffered } from '../../media/run-ffmpeg'
import { openTestApplication, PATIENCE } from '../../testing/test-application'
import { clip } from '../../testing/test-clips'
import { sendThrough } from '../../testing/test-session'
import { browse } from '../drive/drive'
import { registerAudioExtractIpc } from './audio-extract-ipc'
import { registerMusicUploadIpc } from './music-upload-ipc'
import { registerUserVoiceIpc } from './user-voice-ipc'

const { folder, backend, desktop, roots, leftovers } = await openTestApplication()
registerAudioExtractIpc()
registerMusicUploadIpc(sendThrough(desktop))
registerUserVoiceIpc(sendThrough(desktop))
const parentId = roots.musicFolderId

const extract = (...paths: string[]) => desktop.invoke('audioExtract:extract', { paths, parentId })
const storedNames = async () => (await browse({ uploadType: 4, folderId: parentId })).items.map(({ name }) => name)

test('sounds are taken out of films and folders; equal names do not meet', async () => {
  mkdirSync(path.join(folder, '素材/深'), { recursive: true })
  copyFileSync(await clip('plain.mp4'), path.join(folder, '素材/口播.mp4'))
  copyFileSync(await clip('sound.wav'), path.join(folder, '素材/深/口播.wav'))
  copyFileSync(await clip('silent.mov'), path.join(folder, '素材/无声.mov'))
  writeFileSync(path.join(folder, '素材/说明.txt'), 'x')
  expect(await extract(path.join(folder, '素材'))).toEqual({
    ...{ ok: true, uploaded: 2, failed: 1 },
    errors: ['无声.mov：文件里没有音轨'],
  })
  const { items } = await browse({ uploadType: 4, folderId: parentId })
  expect(items.map(({ name }) => name)).toEqual(['口播.mp3', '口播.mp3'])
  const lengths = items.map(({ indexJson }) => Math.round(JSON.parse(indexJson ?? '').duration))
  expect(lengths.sort()).toEqual([1, 3])
  const linked = path.join(folder, '素材/口播.mp4')
  await desktop.invoke('audioExtract:extract', { paths: [linked], titles: { [linked]: '夏日/单曲 1.0' }, parentId })
  expect(await storedNames()).toContain('夏日_单曲 1.0.mp3')
  expect(await extract(path.join(folder, '素材/说明.txt'))).toEqual({ ok: false, error: '说明.txt：不支持这种文件' })
  expect(await extract(path.join(folder, '没有'))).toEqual({ ok: false, error: '没有：本地文件不存在' })
  expect(leftovers()).toEqual([])
})

test('pickers answer paths, nothing when closed', async () => {
  expect(await desktop.invoke('audioExtract:pickFiles')).toEqual({ paths: [] })
  expect(await desktop.invoke('audioExtract:pickFolder')).toEqual({ paths: [] })
  desktop.answers.openFiles = ['/a/b.mp3']
  expect(await desktop.invoke('musicUpload:pickLocals')).toEqual({ paths: ['/a/b.mp3'] })
  expect(await desktop.invoke('userVoice:pickFile')).toEqual({ ok: true, file: { path: '/a/b.mp3', name: 'b.mp3' } })
})

test('local music tells its way; a backend that can not separate voices refuses', async () => {
  const paths = [await clip('sound.wav')]
  expect(await desktop.invoke('musicUpload:fromLocal', { paths, parentId })).toMatchObject({
    items: [{ name: 'sound.mp3' }],
    errors: [],
  })
  const percents = (desktop.payloads('musicUpload:progress') as PhaseProgress[]).map(({ percent }) => percent)
  expect(percents).toEqual([...percents].sort((a, b) => a - b))
  expect(percents.at(-1)).toBe(100)
  const before = await storedNames()
  const separated = desktop.invoke('musicUpload:fromLocal', { paths, parentId, vocalSeparate: true })
  await expect(separated).rejects.toThrow('sound.mp3：暂不支持人声分离')
  expect(await storedNames()).toEqual(before)
})

test('a share link that only the backend can open gives its music', async () => {
  const [stored] = (await browse({ uploadType: 4, folderId: parentId })).items
  const answer = { code: 200, data: { status: 1, videoUrl: stored?.url, title: '夏日/单曲' } }
  backend.force({ path: /watermark\/task\/./, answer: { body: JSON.stringify(answer) } })
  desktop.sent.length = 0
  const request = { url: '听这首 https://v.invalid/1 ！', parentId }
  expect(await desktop.invoke('musicUpload:fromLink', request)).toMatchObject({ item: { name: '夏日_单曲.mp3' } })
  const percents = (desktop.payloads('musicUpload:progress') as PhaseProgress[]).map(({ percent }) => percent)
  expect(percents).toEqual([...percents].sort((a, b) => a - b))
  expect(readdirSync(path.join(desktop.folders.userData, 'downloads'))).toEqual([])
})

const makeSpeech = async (name: string, seconds: number, settings: string[] = []) => {
  const file = path.join(folder, name)
  await runFfmpegBuffered(['-y', '-v', 'error', '-f', 'lavfi', '-i', `sine=d=${seconds}`, ...settings, file])
  return file
}

test('a voice is cloned from ten to sixty seconds of speech', async () => {
  const create = (file: string, name = ' 小林 ') => desktop.invoke('userVoice:createFromFile', { path: file, name })
  const speech = await makeSpeech('讲解.m4a', 10)
  for (const [file, name, error] of [
    ['', '小林', '未选择参考音文件'],
    [speech, ' ', '请填写声音名称'],
    ['/a/b.txt', '小林', '仅支持音频或视频文件'],
    [await clip('sound.wav'), '小林', '参考音需 10–60 秒（当前 3.0 秒），推荐 10–15 秒'],
  ] as const)
    expect(await create(file, name)).toEqual({ ok: false, error })

  desktop.sent.length = 0
  const raw = await makeSpeech('录音.pcm', 12, ['-f', 's16le', '-ar', '16000', '-ac', '1'])
  for (const file of [speech, raw])
    expect(await create(file)).toMatchObject({ ok: true, voice: { name: '小林', status: 0 } })
  const phases = (desktop.payloads('userVoice:createProgress') as PhaseProgress[]).map(({ phase }) => phase)
  expect([...new Set(phases)]).toEqual(['extract', 'upload', 'create', 'done'])
  expect(leftovers()).toEqual([])
})

test('voices are listed, spoken, saved and removed', async () => {
  type Listed = { voices: { id: number; status: number }[] }
  const list = (keyword = ' 小林 ') => desktop.invoke('userVoice:list', { keyword }) as Promise<Listed>
  await vi.waitFor(async () => expect((await list()).voices.map(({ status }) => status)).toEqual([1, 1]), PATIENCE)
  const id = (await list()).voices[0]?.id
  const { voice } = (await desktop.invoke('userVoice:preview', { id, text: '新品上市' })) as {
    voice: { previewText: string; previewAudioUrl: string }
  }
  expect(voice.previewText).toBe('新品上市')
  const save = (url: string) => desktop.invoke('userVoice:saveAudio', { url })
  expect(await save(voice.previewAudioUrl)).toEqual({ cancelled: true })
  const filePath = path.join(folder, '试听.mp3')
  desktop.answers.chooseSavePath = filePath
  expect(await save(voice.previewAudioUrl)).toEqual({ cancelled: false, filePath })
  expect(existsSync(filePath)).toBe(true)
  await expect(save('')).rejects.toThrow('暂无可下载的试听音频')
  await expect(save(`${backend.url}/1/1/voices/gone.mp3`)).rejects.toThrow('下载失败 HTTP 404')

  expect(await desktop.invoke('userVoice:remove', id)).toEqual({ ok: true })
  await expect(desktop.invoke('userVoice:remove', 0)).rejects.toThrow('音色 id 无效')
  expect((await list()).voices).toHaveLength(1)
})
