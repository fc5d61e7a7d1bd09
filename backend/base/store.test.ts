import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { Store } from './store'

test('of document writes that overlap, the last one stays', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-test-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const store = new Store(folder, () => undefined)
  const text = (n: number) => `${n}${'长'.repeat((4 - n) * 400_000)}`
  await Promise.all([1, 2, 3].map((n) => store.writeDocument('task/edit', text(n))))
  expect(await store.readDocument('task/edit')).toBe(text(3))
})
