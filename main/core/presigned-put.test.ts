import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { putLocalFile } from './presigned-put'

const folder = mkdtempSync(path.join(tmpdir(), 'quorix-put-'))
const SIZE = 30 * 1024 * 1024
const large = path.join(folder, 'large')
const empty = path.join(folder, 'empty')
writeFileSync(large, Buffer.alloc(SIZE))
writeFileSync(empty, '')

let server: Server
async function storage(listener: RequestListener): Promise<string> {
  server = createServer(listener)
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/file`
}
afterEach(() => void server.close().closeAllConnections())
afterAll(() => rmSync(folder, { recursive: true }))

test('files arrive whole, with their progress', async () => {
  const arrived: (string | undefined)[] = []
  const url = await storage((request, response) => {
    arrived.push(request.headers['content-length'])
    request.resume().on('end', () => response.end())
  })
  const onProgress = vi.fn()
  await putLocalFile(url, 'PUT', large, { onProgress })
  await putLocalFile(url, 'PUT', empty, { onProgress })
  expect(arrived).toEqual([String(SIZE), '0'])
  expect(onProgress.mock.lastCall).toEqual([SIZE, SIZE])
})

test('a storage that refuses early is heard', async () => {
  const url = await storage((_request, response) => response.writeHead(403).end('x'.repeat(500)))
  await expect(putLocalFile(url, 'PUT', large)).rejects.toThrow(`上传失败 HTTP 403：${'x'.repeat(180)}`)
})

test('a dead connection and a cancel end the upload', async () => {
  const url = await storage(() => undefined)
  await expect(putLocalFile(url, 'PUT', large, { idleMs: 100 })).rejects.toThrow('上传超时')
  const cancel = new AbortController()
  const upload = putLocalFile(url, 'PUT', large, { signal: cancel.signal })
  setTimeout(() => cancel.abort(), 50)
  await expect(upload).rejects.toMatchObject({ name: 'AbortError' })
})

test('a slow line is no dead one', async () => {
  const url = await storage((request, response) => {
    request.on('data', () => {
      request.pause()
      setTimeout(() => request.resume(), 12)
    })
    request.on('end', () => response.end())
  })
  const started = performance.now()
  await putLocalFile(url, 'PUT', large, { idleMs: 3000 })
  expect(performance.now() - started).toBeGreaterThan(3000)
})
