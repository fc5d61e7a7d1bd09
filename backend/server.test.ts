import { execFile } from 'node:child_process'
import { request } from 'node:http'
import path from 'node:path'
import { promisify } from 'node:util'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Client, testBackends } from './test-client'

const backends = testBackends()
let client: Client
beforeAll(async () => {
  client = await backends.start()
})
afterAll(() => backends.end())

const upload = async () => {
  const { log } = await client.call('POST /api/feedback/upload/credential', { images: [] })
  return log as { uploadUrl: string; objectKey: string }
}
const bytes = (length: number) => Uint8Array.from({ length }, (_, index) => index % 251)

test('the storage takes a presigned upload and serves it in ranges to every origin', async () => {
  await client.logIn()
  const { uploadUrl, objectKey } = await upload()
  expect(await client.put(uploadUrl, bytes(1000))).toBe(200)
  const address = `${client.backend.url}/${objectKey}`

  const cases: [range: string | undefined, status: number, contentRange: string | null, length: number][] = [
    [undefined, 200, null, 1000],
    ['bytes=0-', 206, 'bytes 0-999/1000', 1000],
    ['bytes=990-2000', 206, 'bytes 990-999/1000', 10],
    ['bytes=-5', 206, 'bytes 995-999/1000', 5],
    ['bytes=1000-', 416, 'bytes */1000', 0],
  ]
  for (const [range, status, contentRange, length] of cases) {
    const answer = await fetch(`${address}?_retry=1`, { headers: range ? { range } : {} })
    expect([answer.status, answer.headers.get('content-range')]).toEqual([status, contentRange])
    expect((await answer.arrayBuffer()).byteLength).toBe(length)
    expect(answer.headers.get('access-control-allow-origin')).toBe('*')
  }
  const head = await fetch(address, { method: 'HEAD' })
  expect([head.headers.get('content-length'), head.headers.get('accept-ranges')]).toEqual(['1000', 'bytes'])
  expect((await fetch(address, { method: 'OPTIONS' })).status).toBe(204)
})

test('players get a film in pieces, so that those that rest keep no connection busy', async () => {
  await client.logIn()
  const { uploadUrl, objectKey } = await upload()
  expect(await client.put(uploadUrl, bytes(2_000_000))).toBe(200)
  const cases: [reader: string, range: string, sent: string][] = [
    ['video', 'bytes=0-', 'bytes 0-1572863/2000000'],
    ['audio', 'bytes=100-1999999', 'bytes 100-1572963/2000000'],
    ['video', 'bytes=1572864-', 'bytes 1572864-1999999/2000000'],
    ['video', 'bytes=100-199', 'bytes 100-199/2000000'],
    ['empty', 'bytes=0-', 'bytes 0-1999999/2000000'],
  ]
  for (const [reader, range, sent] of cases) {
    const answer = await fetch(`${client.backend.url}/${objectKey}`, { headers: { range, 'sec-fetch-dest': reader } })
    expect(answer.headers.get('content-range')).toBe(sent)
    await answer.arrayBuffer()
  }
})

test('nothing but its own address uploads an object, and no path leads out of the storage', async () => {
  const [one, other] = [await upload(), await upload()]
  const { search } = new URL(one.uploadUrl)
  expect(await client.put(`${client.backend.url}/${other.objectKey}${search}`, bytes(1))).toBe(403)
  expect(await client.put(one.uploadUrl.replace(/expires=\d/, 'expires=9'), bytes(1))).toBe(403)
  for (const path of ['/..%2Faddress.json', '/x/..%2F..%2Faddress.json', '/tables/users.json'])
    expect((await fetch(client.backend.url + path)).status).toBe(404)
})

test('tests can force what networks and services do', async () => {
  const { backend } = client
  const path = '/api/app/version'
  const answers = async () => {
    const answer = await fetch(backend.url + path)
    return [answer.status, (await answer.text()).slice(0, 30)]
  }
  backend.force({ path, answer: { status: 502, body: '<html>Bad Gateway</html>' } })
  backend.force({ path, answer: { body: '' } })
  backend.force({ path, answer: { status: 500 } })
  backend.force({ path, answer: { refuse: { code: 403 } } })
  backend.force({ path, answer: { change: () => 7 } })
  expect(await answers()).toEqual([502, '<html>Bad Gateway</html>'])
  expect(await answers()).toEqual([200, ''])
  expect(await answers()).toEqual([500, '{"code":200,"msg":"操作成功","data'])
  expect(await answers()).toEqual([200, '{"msg":"","code":403}'])
  expect((await client.envelope(`GET ${path}`)).data).toBe(7)
  backend.force({ path, answer: { cutAfterBytes: 0 } })
  await expect(answers()).rejects.toThrow('fetch failed')
  expect((await answers())[0]).toBe(200)

  const { uploadUrl, objectKey } = await upload()
  await client.put(uploadUrl, bytes(50_000))
  backend.force({ path: `/${objectKey}`, method: 'HEAD', answer: { status: 405, body: '' } })
  expect((await fetch(`${backend.url}/${objectKey}`, { method: 'HEAD' })).status).toBe(405)
  backend.force({ path: /app\.log$/, answer: { cutAfterBytes: 1000 } })
  await expect(fetch(`${backend.url}/${objectKey}`).then((answer) => answer.arrayBuffer())).rejects.toThrow()

  backend.limitBandwidth(1_000_000)
  const started = performance.now()
  await client.put((await upload()).uploadUrl, bytes(300_000))
  backend.limitBandwidth(Number.POSITIVE_INFINITY)
  expect(performance.now() - started).toBeGreaterThan(250)
})

test('a restart keeps login, records and addresses; a second start on the folder finds the first', async () => {
  const { userId } = await client.call('GET /api/user/info').then((info) => info.members[0])
  await expect(backends.start()).rejects.toThrow(`is running at ${client.backend.url}`)
  const { token, backend } = client
  await backends.stopAll()
  client = await backends.start()
  client.token = token
  expect(client.backend.url).toBe(backend.url)
  expect((await client.call('GET /api/user/info')).currentUserId).toBe(userId)
})

test('of two first starts at once one serves the folder', async () => {
  const folder = path.join(backends.folder, 'new')
  const starts = await Promise.allSettled([backends.start({ folder }), backends.start({ folder })])
  const [served] = starts.flatMap((start) => (start.status === 'fulfilled' ? start.value.backend.url : []))
  const [refused] = starts.flatMap((start) => (start.status === 'rejected' ? String(start.reason) : []))
  expect(refused).toContain(`is running at ${served}`)
})

test('pages of others see what is stored, and nothing else', async () => {
  const { url } = client.backend
  const { port, host } = new URL(url)
  const ask = (method: string, path: string, headers: Record<string, string>) =>
    new Promise((resolve, reject) => {
      const options = { host: '127.0.0.1', port, method, path, headers: { host, ...headers } }
      request(options, (answer) => resolve(answer.resume().statusCode))
        .on('error', reject)
        .end()
    })
  const { uploadUrl, objectKey } = await upload()
  await client.put(uploadUrl, bytes(10))
  const cases: [status: number, method: string, path: string, headers: Record<string, string>][] = [
    [200, 'GET', '/wechat', { origin: url }],
    [403, 'GET', '/wechat', { host: 'pages.example' }],
    [403, 'GET', '/wechat', { origin: 'http://pages.example' }],
    [403, 'POST', '/api/auth/sms/send', { origin: 'null' }],
    [200, 'GET', `/${objectKey}`, { origin: 'http://127.0.0.1:9' }],
    [403, 'PUT', `/${objectKey}`, { origin: 'http://127.0.0.1:9' }],
  ]
  for (const [status, ...asked] of cases) expect([asked, await ask(...asked)]).toEqual([asked, status])
})

// Only root can ask as somebody else.
test.runIf(process.platform === 'linux' && process.getuid?.() === 0)('other users are refused', async () => {
  const { port } = new URL(client.backend.url)
  const ask = async (uid: number, localAddress: string) => {
    const options = JSON.stringify({ port, path: '/wechat', host: '127.0.0.1', localAddress })
    const script = `require('http').get(${options}, ({ statusCode }) => process.exit(statusCode === 200 ? 0 : 1))`
    return promisify(execFile)(process.execPath, ['-e', script], { uid, cwd: '/' }).then(
      () => 'served',
      () => 'refused',
    )
  }
  expect([await ask(0, '127.0.0.1'), await ask(65534, '127.0.0.1'), await ask(65534, '127.0.0.2')]).toEqual([
    'served',
    'refused',
    'refused',
  ])
})

test('nobody is refused while connections come and go', async () => {
  const ask = async () => (await fetch(`${client.backend.url}/instance`, { headers: { connection: 'close' } })).status
  const answers = await Promise.all(Array.from({ length: 500 }, ask))
  expect(new Set(answers)).toEqual(new Set([200]))
})
