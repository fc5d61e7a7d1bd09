/*
 * Runs one mixed list through sortMaterialItems for pairs of field and order, and compares the
 * resulting names as one joined string.
 */
import { expect, test } from 'vitest'
import { type MaterialSortField, type MaterialSortOrder, sortMaterialItems } from './sort-materials'

/**
 * 面霜.mov lacks an updateTime, so importTime falls back to its createTime of 17:00 and beats 16:20.
 * 瓶身.mp4 has no time and counts as 0. The folder leads despite its date in 2020.
 */
const ITEMS = [
  { name: '水珠.mp4', folder: false, extension: 'mp4', updateTime: '2026-04-12 16:20:00', indexJson: '{"duration":9}' },
  { name: '面霜.mov', folder: false, extension: 'MOV', createTime: '2026-04-12 17:00:00', indexJson: '{"duration":5}' },
  { name: '开箱', folder: true, updateTime: '2020-01-01 00:00:00' },
  { name: '瓶身.mp4', folder: false, extension: 'mp4' },
]

test.each<[MaterialSortField, MaterialSortOrder, string]>([
  ['importTime', 'near-far', '开箱 面霜.mov 水珠.mp4 瓶身.mp4'],
  ['importTime', 'far-near', '开箱 瓶身.mp4 水珠.mp4 面霜.mov'],
  ['createTime', 'near-far', '开箱 面霜.mov 瓶身.mp4 水珠.mp4'],
  ['duration', 'near-far', '开箱 水珠.mp4 面霜.mov 瓶身.mp4'],
  ['name', 'near-far', '开箱 面霜.mov 瓶身.mp4 水珠.mp4'],
  ['name', 'far-near', '开箱 水珠.mp4 瓶身.mp4 面霜.mov'],
  ['fileType', 'near-far', '开箱 面霜.mov 瓶身.mp4 水珠.mp4'],
  ['fileType', 'far-near', '开箱 瓶身.mp4 水珠.mp4 面霜.mov'],
])('by %s, %s', (field, order, names) => {
  const sorted = sortMaterialItems(ITEMS, field, order)
  expect(sorted.map(({ name }) => name).join(' ')).toBe(names)
})
