import { beforeEach, expect, test } from 'vitest'
import {
  assetPickerProjectKey,
  readAssetPickerMemory,
  readAssetPickerProject,
  saveAssetPickerMemory,
  saveAssetPickerProject,
} from './picker-memory'

beforeEach(() => localStorage.clear())

test('tools that work on one project share its key', () => {
  const keys = [undefined, 'ai-image:2', 'ai-image:2:product', 'ai-film:voice', 'ai-film', 'other:1']
  expect(keys.map((key) => assetPickerProjectKey('person', key))).toEqual([
    'person',
    'ai-image:2',
    'ai-image:2',
    'ai-film',
    'ai-film',
    'other:1',
  ])
})

test('a project is remembered; the older places of the image tools are still read', () => {
  localStorage.setItem('lumivast:ai-image:last-project-id', '7')
  localStorage.setItem('lumivast:ai-image:last-project-id:2', '8')
  expect(['ai-image:2', 'ai-image:3', 'ai-film'].map(readAssetPickerProject)).toEqual([8, 7, 0])
  saveAssetPickerProject('ai-image:2', 9.6)
  saveAssetPickerProject('ai-image:2', -1)
  expect(readAssetPickerProject('ai-image:2')).toBe(9)
})

test('a folder is remembered with the way to it, and broken records are mended or left', () => {
  const path = [
    { id: 5, name: '商品图' },
    { id: 6, name: '白底' },
  ]
  saveAssetPickerMemory('product', { catalogId: 5, catalogName: '商品图', path })
  expect(readAssetPickerMemory('product')).toEqual({ catalogId: 5, catalogName: '商品图', path })
  const stored = (text: string) => {
    localStorage.setItem('lumivast:asset-picker:memory:product', text)
    return readAssetPickerMemory('product')
  }
  expect(['broken', '{}', 'null', '{"catalogId":0}'].map(stored)).toEqual([undefined, undefined, undefined, undefined])
  expect(stored('{"catalogId":5,"path":[{"id":0},{"id":6.5,"name":3}]}')?.path).toEqual([
    { id: 5, name: '' },
    { id: 6, name: '' },
  ])
})
