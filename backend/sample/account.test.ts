/*
 * Starts a backend with sample data, waits until it is filled and checks what the sample user
 * finds: a ready task with sound, shots as long as the film, and files with a picture. A second
 * start must show the same number of files.
 */
import { afterAll, expect, test } from 'vitest'
import { testBackends } from '../test-client'
import { SAMPLE_PHONE } from './account'

const backends = testBackends()
afterAll(() => backends.end())

// Long, because the first run on a machine makes the sample media.
test('a first start gives the sample account something to cut', async () => {
  const client = await backends.start({ sample: true })
  await client.backend.sampleFilled
  const login = await client.logIn(SAMPLE_PHONE)
  expect(login).toMatchObject({ wechatBound: true, enterpriseName: '示例工作室' })
  const works = await client.call('GET /api/remix/works')
  const task = await client.call(`GET /api/remix/task/${works.items[0].taskId}`)
  expect(task).toMatchObject({ taskStatus: 1, audioFile: { extension: 'mp3' } })
  const index = JSON.parse(task.videoFile.indexJson)
  // Within 0.05 seconds, the end of the last spoken line has to match the length of the film.
  expect(task.rewriteShots.at(-1).endMs / 1000).toBeCloseTo(index.duration, 1)
  expect((await fetch(`${client.backend.url}/${index.images[0]}`)).status).toBe(200)

  const { items } = await client.call('GET /api/cloud/all/files?mediaType=all')
  expect(items.length).toBeGreaterThan(15)
  for (const item of items) expect(item.coverUrl || item.spriteUrl || item.fileFormat >= 20).toBeTruthy()
  await backends.stopAll()
  const again = await backends.start({ sample: true })
  // The token from before the stop is used again, so a login has to outlast it.
  again.token = client.token
  expect((await again.call('GET /api/cloud/all/files?mediaType=all')).items).toHaveLength(items.length)
})
