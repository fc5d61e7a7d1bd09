/*
 * Drives a started backend through one logged-in client and checks batch speech, voice cloning and
 * the catalogues of music and stickers. The tests share that client and backend, which start
 * before the first test and end after the last. Speech and clones are finished some time after the
 * request that asks for them, so the tests poll until the status leaves 0. Media is judged by
 * measured length or size and by HTTP status, not by its bytes.
 */
import { randomUUID } from 'node:crypto'
import { mkdirSync, rmdirSync } from 'node:fs'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Programs } from './studio/programs'
import { type Client, testBackends } from './test-client'

const backends = testBackends()
const programs = new Programs(new AbortController().signal)
let client: Client
beforeAll(async () => {
  client = await backends.start()
  await client.logIn()
})
afterAll(() => backends.end())

/**
 * Asks every 50 ms until no item has status 0. An empty answer must count as unfinished: `some` is
 * false on an empty list, so without the length check the loop would end before there is anything
 * to see.
 */
async function spoken(items: { clientUuid: string }[]) {
  const clientUuids = items.map((item) => item.clientUuid)
  for (;;) {
    const answer = await client.call('POST /api/remix/tts/batch/query', { clientUuids })
    const open = answer.items.some(({ ttsStatus }: { ttsStatus: number }) => ttsStatus === 0)
    if (answer.items.length && !open) return answer.items
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
}

test('sentences are spoken in the asked voices, each once, whatever becomes of the others', async () => {
  const { voices } = await client.call('GET /api/remix/tts/voices')
  // `more` replaces the default voice as a whole, so the item with an ossKey carries no voiceId.
  const sentence = (text: string, more: object = { voiceId: voices[0].voiceId }) => {
    return { clientUuid: randomUUID(), text, ...more }
  }
  const items = [
    sentence('今天给大家推荐这款香水。'),
    sentence('今天给大家推荐这款香水，留香时间特别长，送人也很合适。'),
    sentence('……'),
    sentence('Hello', { voiceId: 1 }),
    sentence('好', { ossKey: '1/1/voices/x.mp3' }),
  ]
  await client.call('POST /api/remix/tts/batch', { persist: 1, items })
  // Repeats the first item under its old clientUuid, so that the length check below would notice a
  // second answer for it.
  await client.call('POST /api/remix/tts/batch', { persist: 1, items: items.slice(0, 1) })
  const answers = await spoken(items)
  expect(answers).toHaveLength(items.length)
  // The unknown voice and the item with an ossKey must end as 2 without harming the two good
  // sentences. The item of mere dots only has to settle, either way.
  expect(answers.map(({ ttsStatus }: { ttsStatus: number }) => ttsStatus)).toEqual([1, 1, expect.any(Number), 2, 2])
  const [short = 0, long = 0] = await Promise.all(
    answers.slice(0, 2).map(({ audioUrl }: { audioUrl: string }) => programs.duration(audioUrl)),
  )
  expect(short).toBeGreaterThan(1)
  // The second text has 27 characters against 12; the factor 1.5 leaves room for the pace of
  // speech.
  expect(long).toBeGreaterThan(short * 1.5)
})

test('a cloned voice becomes ready, with a preview, and speaks', async () => {
  const sample = await fetch((await client.call('GET /api/remix/tts/voices')).voices[2].previewUrl)
  const { uploadUrl, objectKey } = await client.call('POST /api/user-voice/upload/credential', { ext: 'mp3' })
  expect([sample.status, await client.put(uploadUrl, new Uint8Array(await sample.arrayBuffer()))]).toEqual([200, 200])
  const { voice } = await client.call('POST /api/user-voice', { name: '我', ossKey: objectKey, durationMs: 12000 })
  expect(voice.status).toBe(0)
  const cloned = async () => (await client.call('GET /api/user-voice/list?keyword=')).voices
  await expect.poll(async () => (await cloned())[0].status).not.toBe(0)
  const voices = await cloned()
  // The backend's lines serve as the message, so a failed clone shows them.
  expect(voices, backends.lines.join('\n')).toMatchObject([{ id: voice.id, status: 1, previewTtsStatus: 1 }])
  expect(await programs.duration(voices[0].previewAudioUrl)).toBeGreaterThan(1)
  const item = { clientUuid: randomUUID(), text: '你好，世界', userVoiceId: voice.id }
  await client.call('POST /api/remix/tts/batch', { persist: 0, items: [item] })
  expect(await spoken([item])).toMatchObject([{ ttsStatus: 1, userVoiceId: voice.id }])

  // The disk takes no table: after a kill the voice would still name its old preview.
  const obstacle = path.join(backends.folder, 'tables/voices.json.draft')
  const preview = async (text: string) =>
    (await client.call(`POST /api/user-voice/${voice.id}/preview`, { text })).voice.previewAudioUrl
  // A folder at the draft's path cannot be written as a file, so saving the table fails until it
  // is removed.
  mkdirSync(obstacle)
  await expect(preview('第二句')).rejects.toThrow('500 没能保存')
  const second = (await cloned())[0].previewAudioUrl
  rmdirSync(obstacle)
  const third = await preview('第三句')
  const addresses = [voices[0].previewAudioUrl, second, third]
  // The first preview must outlive the failed save, because the table on disk still names it.
  expect(await Promise.all(addresses.map(async (url) => (await fetch(url)).status))).toEqual([200, 404, 200])
})

test('catalogues name things that are made when they are read', async () => {
  const { items } = await client.call('GET /api/bgm/list')
  expect(items.length).toBeGreaterThan(5)
  // With 0 digits, toBeCloseTo allows a difference of less than half a second.
  expect(await programs.duration(items[0].url)).toBeCloseTo(items[0].durationMs / 1000, 0)
  const [category] = await client.call('GET /api/sticker/categories')
  const { stickers } = await client.call(`GET /api/sticker/assets?sourceCategoryId=${category.sourceCategoryId}`)
  expect(await programs.size(stickers[0].assetUrl)).toEqual({ width: 480, height: 480 })
  expect((await fetch(items[0].url.replace('1.mp3', '99.mp3'))).status).toBe(404)
})
