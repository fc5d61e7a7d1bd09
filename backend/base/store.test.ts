import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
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

test('a table survives a kill, a power cut and a full disk', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-test-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const open = () => {
    const store = new Store(folder, () => undefined)
    return { store, table: store.table<{ id: number; name: string }>('notes') }
  }
  const first = open()
  const { id } = first.table.add({ name: '一' })
  await first.store.flush()
  first.table.add({ name: '二' })
  await first.store.flush()
  // This one was given out, but the service is killed before it is written.
  const lost = first.table.add({ name: '三' })
  expect(open().table.add({ name: '新' }).id).toBeGreaterThan(lost.id)

  const file = path.join(folder, 'tables/notes.json')
  writeFileSync(file, '')
  expect(open().table.all()).toEqual([{ id, name: '一' }])
  for (const damaged of [file, `${file}.previous`]) writeFileSync(damaged, '')
  expect(open).toThrow(`The table ${file} is damaged`)
})

test('a table that was written only once can be read after its file was damaged, time and again', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-test-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const open = () => {
    const store = new Store(folder, () => undefined)
    return { store, table: store.table<{ id: number }>('users') }
  }
  const first = open()
  const row = first.table.add({})
  await first.store.flush()
  for (let damage = 0; damage < 2; damage++) {
    writeFileSync(path.join(folder, 'tables/users.json'), '')
    const { store, table } = open()
    expect(table.all()).toEqual([row])
    table.add({})
    await store.flush()
  }
})
