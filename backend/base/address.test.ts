import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { openAddress } from './address'

test('a kept port that the system has forbidden since gives way to another, and old addresses go on', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-address-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const first = createServer()
  const { origin: before } = await openAddress(first, folder)
  await new Promise((resolve) => first.close(resolve))

  const server = createServer()
  onTestFinished(() => void server.close())
  const listen = server.listen.bind(server) as (...place: unknown[]) => typeof server
  server.listen = (port?: unknown, ...place: unknown[]) => {
    if (before !== `http://127.0.0.1:${port}`) return listen(port, ...place)
    queueMicrotask(() => server.emit('error', Object.assign(new Error('forbidden'), { code: 'EACCES' })))
    return server
  }
  const { origin, current } = await openAddress(server, folder)
  expect(origin).not.toBe(before)
  expect(current(`${before}/a.mp4`)).toBe(`${origin}/a.mp4`)
  expect(origin).toContain(JSON.parse(readFileSync(path.join(folder, 'address.json'), 'utf8')).port)
})
