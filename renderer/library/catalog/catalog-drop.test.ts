import { expect, test } from 'vitest'
import { type CatalogDropPosition, canDropCatalog, catalogDropPosition, orderAfterDrop } from './catalog-drop'
import { buildCatalogTree, type FolderRecord, findCatalogNode } from './catalog-tree'

const folder = (id: number, parentId: number, folderRole = 0): FolderRecord => ({
  id,
  name: `${id}`,
  parentId,
  folderRole,
  uploadType: 1,
})
// 1 shared [11], 2 [21 [211]], 3, a project 4, a content root 5, a hidden folder 6; 7 and 8 belong nowhere.
const catalogs = buildCatalogTree(
  [
    folder(21, 2),
    folder(1, 0),
    folder(2, 0),
    folder(211, 21),
    folder(3, 0),
    folder(11, 1),
    folder(4, 0, 1),
    folder(5, 0, 2),
    folder(6, 0, 3),
    folder(7, 99),
    folder(8, 8),
  ],
  1,
)
const node = (id: number) => findCatalogNode(catalogs, id) ?? expect.fail(`no catalog ${id}`)

test('folders without a parent in the list stand at the top', () => {
  expect(catalogs.map(({ id, parentId }) => [id, parentId])).toEqual([1, 2, 3, 4, 5, 6, 7, 8].map((id) => [id, 0]))
  expect(node(2).children[0]?.children[0]?.id).toBe(211)
})

test.each([
  [3, 21, 0.27, 'before'],
  [3, 21, 0.5, 'into'],
  [3, 21, 0.73, 'after'],
  [1, 21, 0.39, undefined],
  [1, 21, 0.4, 'after'],
  [2, 211, 0.49, 'before'],
  [2, 211, 0.5, 'after'],
] as const)('over row %d, dragging %d at %f of its height: %s', (id, draggedId, fraction, position) => {
  const currentTarget = { getBoundingClientRect: () => ({ top: 100, height: 40 }) } as unknown as Element
  const pointer = { clientY: 100 + 40 * fraction, currentTarget }
  expect(catalogDropPosition(pointer, node(id), catalogs, draggedId)).toBe(position)
})

test('what may be dropped where', () => {
  const allowed = (source: number, target: number) =>
    (['before', 'into', 'after'] satisfies CatalogDropPosition[]).filter((position) =>
      canDropCatalog(catalogs, source, target, position),
    )
  const cases: [source: number, target: number, positions: string[]][] = [
    [3, 2, ['before', 'into', 'after']],
    [2, 211, []],
    [2, 2, []],
    [3, 1, ['after']],
    [3, 11, ['into']],
    [3, 4, ['before', 'after']],
    [3, 5, ['into']],
    [3, 6, []],
    [1, 3, []],
    [4, 3, []],
    [5, 3, []],
  ]
  expect(cases.map(([source, target]) => [source, target, allowed(source, target)])).toEqual(cases)
})

test('the new order names all children, the shared catalog first', () => {
  expect(orderAfterDrop(catalogs, 211, node(1), 'after')).toEqual([1, 211, 2, 3, 4, 5, 6, 7, 8])
  expect(orderAfterDrop(catalogs, 7, node(2), 'before')).toEqual([1, 7, 2, 3, 4, 5, 6, 8])
  expect(orderAfterDrop(catalogs, 3, node(21), 'after')).toEqual([21, 3])
})
