import { expect, test } from 'vitest'
import type { CloudItem } from '../../../common/records/cloud'
import { cloudItemToMaterialPayload, durationFromIndexJson, fileKindLabel, itemCoverUrl } from './cloud-item'
import { currentMaterialFolderPath, publishMaterialFolderPath, subscribeMaterialFolderPath } from './folder-path'
import {
  dropNestedSelections,
  expandableFolderIds,
  folderParentMap,
  isFolderDescendant,
  toFolderTree,
} from './folder-tree'
import { formatDateTime, formatDateTimeMinutes, formatDuration, formatFileSize } from './format'

const item = (fields: Partial<CloudItem>): CloudItem => ({
  id: 1,
  name: 'a.mp4',
  folder: false,
  parentId: 0,
  uploadType: 1,
  ...fields,
})

test('lengths, sizes and dates as the cards show them', () => {
  expect([3725.9, 59, -1, Number.NaN].map(formatDuration)).toEqual(['01:02:05', '00:59', '00:00', '00:00'])
  expect([1073741824, 1536000, -5, '9'].map(formatFileSize)).toEqual(['1.00G', '1.5MB', '0.0MB', '0.0MB'])
  expect(formatDateTime(new Date(2024, 4, 3, 7, 8, 9))).toBe('2024-05-03 07:08:09')
  expect([formatDateTime('soon'), formatDateTime(undefined)]).toEqual(['soon', ''])
  expect(['2024-05-01T08:03:59', '刚刚', ''].map(formatDateTimeMinutes)).toEqual(['2024-05-01 08:03', '刚刚', ''])
})

test('a cloud file becomes what editors take', () => {
  const indexJson = '{"duration":12.5}'
  const video = item({ fileFormat: 10, extension: 'mp4', url: 'u', spriteUrl: 's', indexJson })
  expect(cloudItemToMaterialPayload(video)).toEqual({
    kind: 'materials',
    id: '1',
    name: 'a.mp4',
    meta: 'MP4',
    cover: 's',
    file: 'u',
    preview: 's',
    durationSec: 12.5,
    spriteUrl: 's',
    spriteSheetUrls: ['s'],
    spriteIndexJson: indexJson,
  })
  expect(cloudItemToMaterialPayload(item({ url: 'u' }))).toMatchObject({ meta: '视频', cover: '', durationSec: 0 })
  expect(cloudItemToMaterialPayload(item({}))).toBeUndefined()
  expect(cloudItemToMaterialPayload(item({ folder: true, url: 'u' }))).toBeUndefined()
  expect(durationFromIndexJson({ indexJson: 'broken' })).toBe(0)
  expect(itemCoverUrl(item({ url: ' u ', fileFormat: 20 }))).toBe('u')
  expect(itemCoverUrl(item({ url: 'u', fileFormat: 10 }))).toBe('')
  expect(fileKindLabel(item({ extension: 'zip' }))).toBe('ZIP')
})

test('folders and what lies under them', () => {
  const folder = (id: number, parentId: number, children: CloudItem[] = [], folderRole = 0) =>
    item({ id, parentId, name: `f${id}`, folder: true, folderRole, children })
  const outputs = folder(5, 4, [], 3)
  const tree = toFolderTree([folder(1, 0, [folder(2, 1, [folder(3, 2)])]), folder(4, 0, [outputs])])
  expect(expandableFolderIds(tree)).toEqual(new Set([1, 2]))
  const parents = folderParentMap(tree)
  expect([isFolderDescendant(3, 1, parents), isFolderDescendant(1, 3, parents)]).toEqual([true, false])
  const circle = new Map([
    [1, 2],
    [2, 1],
  ])
  expect(isFolderDescendant(1, 9, circle)).toBe(false)
  const items = [item({ id: 1, folder: true }), item({ id: 2, parentId: 1 }), item({ id: 3, parentId: 7 })]
  expect(dropNestedSelections([1, 2, 3, 99], items)).toEqual([1, 3, 99])
})

test('the folder path reaches its listeners when it changes', () => {
  const seen: string[] = []
  const stop = subscribeMaterialFolderPath((path) => seen.push(path.map(({ name }) => name).join('/')))
  const path = [{ id: 0, name: '全部' }]
  publishMaterialFolderPath(path)
  publishMaterialFolderPath([...path])
  path.push({ id: 5, name: 'A' })
  publishMaterialFolderPath(path)
  stop()
  publishMaterialFolderPath([])
  expect(seen).toEqual(['全部', '全部/A'])
  expect(currentMaterialFolderPath()).toEqual([])
})
