// The speech client against the real handlers and the local backend.
import { randomUUID } from 'node:crypto'
import { rmSync } from 'node:fs'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Backend, startBackend } from '../../backend/server'
import { registerRemixIpc } from '../../main/tasks/remix/remix-ipc'
import { clipFolder } from '../../main/testing/test-clips'
import { openSession } from '../../main/testing/test-session'
import type { MemoryDesktop } from '../../platform/memory'
import { loadTtsVoices, runTtsBatch } from './tts-client'

let backend: Backend
let desktop: MemoryDesktop

beforeAll(async () => {
  backend = await startBackend({ folder: path.join(clipFolder, 'backend'), pace: 0.02 })
  desktop = await openSession(backend)
  registerRemixIpc()
  const remix = new Proxy(
    {},
    { get: (_, method) => (argument: unknown) => desktop.invoke(`remix:${String(method)}`, argument) },
  )
  Object.assign(globalThis, { window: { remix } })
})
afterAll(async () => {
  Reflect.deleteProperty(globalThis, 'window')
  await backend.stop()
  rmSync(desktop.folders.userData, { recursive: true })
})

test('sentences are spoken, and refused ones say why', async () => {
  const { voices } = await loadTtsVoices()
  const item = (text: string) => ({ clientUuid: randomUUID(), text, voiceId: voices[0]?.voiceId })
  const items = [item('你好'), item('再见')]
  const spoken = await runTtsBatch(items)
  expect(spoken.map(({ clientUuid }) => clientUuid)).toEqual(items.map(({ clientUuid }) => clientUuid))
  expect((await fetch(spoken[0]?.audioUrl ?? '')).ok).toBe(true)
  await expect(runTtsBatch([item('违规测试')])).rejects.toThrow('违规')
})
