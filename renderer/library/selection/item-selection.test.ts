import { expect, test } from 'vitest'
import { NO_SELECTION, neighbourOf, selectByBand, selectByClick, selectOnly } from './item-selection'

const LISTED = ['a', 'b', 'c', 'd', 'e']
const plain = { toggle: false, range: false }
const [toggle, range] = [
  { ...plain, toggle: true },
  { ...plain, range: true },
]
const shown = ({ ids, anchor }: { ids: ReadonlySet<string>; anchor: string | null }) => `${[...ids].join('')}/${anchor}`

test('clicks select one, several or a range', () => {
  const one = selectByClick<string>(NO_SELECTION, 'b', LISTED, range)
  expect(shown(one)).toBe('b/b')
  expect(shown(selectByClick(one, 'd', LISTED, range))).toBe('bcd/b')
  expect(shown(selectByClick(selectOnly('d'), 'a', LISTED, range))).toBe('abcd/d')
  expect(shown(selectByClick(one, 'b', LISTED, toggle))).toBe('/b')
  expect(shown(selectByClick(one, 'e', LISTED, toggle))).toBe('be/e')
  expect(shown(selectByClick(selectOnly('gone'), 'c', LISTED, range))).toBe('c/c')
})

test('a band takes the place of the selection or joins it', () => {
  expect(shown(selectByBand(selectOnly('a'), ['c', 'd'], false))).toBe('cd/c')
  expect(shown(selectByBand(selectOnly('a'), ['c', 'a'], true))).toBe('ac/c')
  expect(shown(selectByBand(selectOnly('a'), [], false))).toBe('/null')
})

test('arrows lead through the rows and stop at the ends', () => {
  const from = (id: string | null, key: string) => neighbourOf(LISTED, id, key, 3)
  expect([from(null, 'ArrowDown'), from('a', 'ArrowDown'), from('d', 'ArrowUp')]).toEqual(['a', 'd', 'a'])
  expect([from('e', 'ArrowRight'), from('c', 'ArrowDown'), from('a', 'Enter')]).toEqual(['e', 'c', undefined])
})
