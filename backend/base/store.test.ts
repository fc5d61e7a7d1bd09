import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { removeForgotten } from '../drive/forgotten-uploads'
import { Objects } from './objects'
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

test('only uploads that nothing tells of are removed, after a day', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-test-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const store = new Store(folder, () => undefined)
  const objects = new Objects(path.join(folder, 'objects'), () => 'http://127.0.0.1:9')
  const put = async (name: string, days: number, folder = 'files') => {
    const key = `1/2/${folder}/${name}.mp4`
    const draft = await objects.draft()
    writeFileSync(draft, 'x')
    const time = new Date(Date.now() - days * 86_400_000)
    utimesSync(draft, time, time)
    await objects.keep(draft, key)
    return key
  }
  const [listed, reported, saved, forgotten, fresh] = [
    await put('listed', 2),
    await put('reported', 2, 'feedback/a-b'),
    await put('saved', 2),
    await put('forgotten', 2),
    await put('fresh', 0),
  ]
  store.table<{ id: number; key: string }>('drive').add({ key: listed })
  store.table<{ id: number; prefix: string }>('feedback').add({ prefix: '1/2/feedback/a-b/' })
  await store.writeDocument('1/edit', JSON.stringify({ mediaUrl: objects.address(saved) }))
  expect(await removeForgotten({ store, objects })).toBe(1)
  const left = await Promise.all([listed, reported, saved, forgotten, fresh].map((key) => objects.open(key)))
  expect(left.map(Boolean)).toEqual([true, true, true, false, true])
})
