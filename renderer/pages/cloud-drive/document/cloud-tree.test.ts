/*
 * Checks how the folder trees of separate spaces become one tree, and how that tree is searched
 * and flattened into rows. Two tests share the small drive; the middle one builds its own folders
 * to vary their roles and names.
 */
import { expect, test } from 'vitest'
import { folder, placed, smallDrive } from '../testing/small-drive'
import { type CloudTreeNode, collectExpandKeys, findTreePath, mergeProjectTrees, visibleRows } from './cloud-tree'

const outline = (nodes: readonly CloudTreeNode[]): unknown[] =>
  nodes.map(({ name, children }) => (children.length ? [name, ...outline(children)] : name))

test('folders of one name in several spaces are one row, which knows them all', () => {
  const tree = smallDrive()
  expect(outline(tree)).toEqual([
    ['共享项目', '空镜'],
    ['护肤', ['开箱', '细节'], '贴纸'],
  ])
  expect(tree[1]).toMatchObject({ id: 20, projectId: 2, shared: false, folderIds: { 1: 20, 6: 61 } })
  // 62 is no row's own id: it matches through folderIds, and the merged row answers with the id of
  // its first space, 21.
  expect(findTreePath(tree, 62).map(({ id }) => id)).toEqual([20, 21])
  expect(findTreePath(tree, 99)).toEqual([])
})

test('only ordinary folders stand between a project and its files', () => {
  const below = [
    folder(3, ' 视频 ', 1, [folder(4, '春', 1)]),
    folder(5, '视频1', 1),
    folder(6, '任务', 1, [folder(7, '夏', 1)], 3),
    folder(8, '春', 1),
  ]
  const videos = { uploadType: 1, folders: placed([folder(1, '护肤', 1, [folder(2, 'V', 1, below, 2)], 1)]) } as const
  const pictures = {
    uploadType: 6,
    folders: placed([folder(9, '新', 1, [folder(10, 'P', 6, [folder(11, '图', 6)], 2)], 1)]),
  } as const
  const tree = mergeProjectTrees(
    [
      { id: 1, name: '护肤' },
      { id: 9, name: '新' },
    ],
    [videos, pictures],
  )
  // Names are trimmed but compared whole, so ' 视频 ' vanishes and '视频1' stays. '春' stands twice
  // because both come from one space.
  expect(outline(tree)).toEqual([
    ['护肤', '春', '视频1', '夏', '春'],
    ['新', '图'],
  ])
  // It has no folder for videos, so there is nothing to open.
  expect(tree[1]?.id).toBe(-9)
})

test('what is expanded is told by names, down from the project', () => {
  const tree = smallDrive()
  const keys = new Set(collectExpandKeys(tree).filter((key) => !key.startsWith('1')))
  expect(visibleRows(tree, (key) => keys.has(key)).map(({ node }) => node.name)).toEqual([
    '共享项目',
    '护肤',
    '开箱',
    '细节',
    '贴纸',
  ])
  // Closing this row hides '细节' alone; its key is the project's id and the names below.
  keys.delete('2\u0001开箱')
  expect(visibleRows(tree, (key) => keys.has(key)).map(({ node }) => node.id)).toEqual([10, 20, 21, 63])
})
