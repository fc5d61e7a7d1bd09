/*
 * Checks the naming rules without a browser store: what survives reading, where names are cut, and
 * when the default name returns.
 */
import { expect, test } from 'vitest'
import {
  cutVariantName,
  loadVariantNames,
  mergeVariantNames,
  unifiedVariantName,
  variantDisplayName,
  variantNamesStorageKey,
} from './variant-names'

test('only usable names are read back', () => {
  const read = (text: string | null) => loadVariantNames('', { getItem: () => text })
  expect(read('{"0": "a", "2": "  ", "3": "b", "4": 5, "x": "c"}')).toEqual({ 3: 'b' })
  for (const damaged of [null, '{"3": "b"', '[]', 'null']) expect(read(damaged)).toEqual({})
  expect([variantNamesStorageKey(7), variantNamesStorageKey(0), variantNamesStorageKey(null)]).toEqual([
    ...['lmv:preview-variant-names:7', 'lmv:preview-variant-names:local', 'lmv:preview-variant-names:local'],
  ])
})

test('names keep to their length and never end in half a character', () => {
  // With 48 letters, "_9" just fits into 50; "_10" needs three places, so one letter goes. An
  // emoji takes two units, and a cut between them drops the first half too, leaving 49.
  const long = 'x'.repeat(48)
  expect(cutVariantName(unifiedVariantName(long, 9))).toBe(`${long}_9`)
  expect(cutVariantName(unifiedVariantName(long, 10))).toBe(`${'x'.repeat(47)}_10`)
  expect(cutVariantName(`${'x'.repeat(49)}😀`)).toBe('x'.repeat(49))
  expect(unifiedVariantName('  ', 3)).toBe('')
})

test('an emptied name falls back to the default one, others stay', () => {
  const names = mergeVariantNames({ 1: 'a', 2: 'b', 9: 'c' }, [
    { index: 1, name: '' },
    { index: 2, name: 'new' },
  ])
  expect([1, 2, 9].map((index) => variantDisplayName(names, index))).toEqual(['混剪成片 1', 'new', 'c'])
  expect(mergeVariantNames({}, [{ index: 3, name: '混剪成片 3' }])).toEqual({})
})
