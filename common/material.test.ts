/*
 * Sends payloads through writing and reading with a plain object in place of a browser's drag
 * data, since the functions need only its types, texts and effect. The cases cover lists and
 * single items, lengths on both sides of the limit, texts that don't parse, and fields of the
 * wrong type.
 */
import { expect, test } from 'vitest'
import {
  type DragData,
  hasMaterialDragData,
  MATERIAL_LIST_MIME,
  MATERIAL_MIME,
  type MaterialPayload,
  parseMaterialPayload,
  readMaterialDragPayloads,
  readSingleMaterialPayload,
  writeMaterialDragData,
} from './material'

function dragData(texts: Record<string, string> = {}): DragData {
  return {
    effectAllowed: 'uninitialized',
    get types() {
      return Object.keys(texts)
    },
    // A type that was never set reads as an empty text, which fails to parse and so counts as no
    // payload.
    getData: (type) => texts[type] ?? '',
    setData: (type, text) => {
      texts[type] = text
    },
  }
}

const video = (id: string, indexLength = 0): MaterialPayload => ({
  kind: 'materials',
  id,
  name: `片段${id}`,
  meta: 'MP4',
  cover: 'https://media.example/cover.webp',
  file: `https://media.example/${id}.mp4`,
  preview: '',
  durationSec: 7.5,
  spriteIndexJson: 'x'.repeat(indexLength),
})

test('several items travel as a list, the first also alone', () => {
  const data = dragData()
  expect(writeMaterialDragData(data, [])).toBe(false)
  expect(data.types).toEqual([])

  expect(writeMaterialDragData(data, [video('1'), video('2')])).toBe(true)
  expect([data.effectAllowed, data.getData('text/plain')]).toEqual(['copy', '片段1, 片段2'])
  expect(readMaterialDragPayloads(data)).toEqual([video('1'), video('2')])
  expect(readSingleMaterialPayload(data)).toEqual(video('1'))

  const single = dragData()
  writeMaterialDragData(single, [video('1')])
  expect(single.types).toEqual([MATERIAL_MIME, 'text/plain'])
  expect(hasMaterialDragData(single)).toBe(true)
  expect(hasMaterialDragData(dragData({ 'text/plain': '' }))).toBe(false)
})

test('long payloads stay in the page and come back whole', () => {
  const frame = JSON.stringify(video('1')).length
  for (const [length, travels] of [
    [60000, true],
    [60001, false],
  ] as const) {
    // The filler needs no escaping, so the JSON is exactly as long as the row says. At 60001 a key
    // replaces the file address, and reading finds the whole payload in memory by that key.
    const payload = video('1', length - frame)
    const data = dragData()
    writeMaterialDragData(data, [payload])
    expect(data.getData(MATERIAL_MIME).includes(payload.file)).toBe(travels)
    expect(readMaterialDragPayloads(data)).toEqual([payload])
  }
})

test('what does not parse gives way to the single item, then to nothing', () => {
  const single = JSON.stringify(video('1'))
  const read = (list: string, one = single) =>
    readMaterialDragPayloads(dragData({ [MATERIAL_LIST_MIME]: list, [MATERIAL_MIME]: one }))
  expect(read('{broken')).toEqual([video('1')])
  // Both entries are dropped, and a list left empty gives way like one that doesn't parse. In the
  // next case one good entry is enough.
  expect(read('[{}, null]')).toEqual([video('1')])
  expect(read('[{}, {"id": 1, "name": "曲", "kind": "music"}]')).toMatchObject([{ id: '1', kind: 'music', file: '' }])
  expect(read('', 'x')).toEqual([])
})

// A duration must already be a number, so '12' gives 0, while a folder id may be text: ' 12 '
// gives 12.
test.each([
  [
    { durationSec: '12', folderId: ' 12 ' },
    { durationSec: 0, folderId: 12 },
  ],
  [
    { durationSec: -3, folderId: '' },
    { durationSec: 0, folderId: undefined },
  ],
  [
    { durationSec: 7.5, folderId: 'x' },
    { durationSec: 7.5, folderId: undefined },
  ],
])('%j reads as %j', (stored, read) => {
  expect(parseMaterialPayload({ id: 1, name: '夹', kind: 'materials', ...stored })).toMatchObject(read)
})
