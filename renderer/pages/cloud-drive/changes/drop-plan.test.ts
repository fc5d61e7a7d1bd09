import { expect, test } from 'vitest'
import { findTreePath } from '../document/cloud-tree'
import { smallDrive } from '../testing/small-drive'
import {
  type DropPosition,
  type MoveDrag,
  type MovedEntry,
  planCardDrop,
  planTailDrop,
  planTreeDrop,
} from './drop-plan'

const CATALOG = 5
const OWNER = { sharedCatalogId: CATALOG, isOwner: true }
const MEMBER = { ...OWNER, isOwner: false }
const tree = smallDrive()

const drag = (source: MoveDrag['source'], ...entries: MovedEntry[]): MoveDrag => ({
  ...{ source, entries, name: '' },
  folderIds: new Set(entries.flatMap(({ id, folder }) => (folder ? id : []))),
})
const project = drag('tree', { id: 2, folder: true })
const row = drag('tree', { id: 21, space: 1, folder: true }, { id: 62, space: 6, folder: true, twin: true })
const shots = drag('tree', { id: 11, space: 1, folder: true })
const card = drag('card', { id: 22, space: 1, folder: true })
const file = drag('card', { id: 900, space: 6, folder: false })

test.each<[string, MoveDrag, number, DropPosition | undefined, unknown, typeof OWNER?]>([
  ['a folder into a project goes to each space there', row, 10, 'into', [[[21, 62], 1]]],
  ['a folder beside another one', shots, 21, 'before', [[[11], 20, 21, 'before']]],
  ['beside a row that only has pictures it keeps to the videos', shots, 63, 'after', [[[11], 20]]],
  ['a folder beside a project becomes one itself, once', row, 10, 'after', [[[21], CATALOG, 1, 'after']]],
  ['a picture finds the pictures of a row', file, 21, 'into', [[[900], 62]]],
  ['a project beside another', project, 10, 'after', [[[2], CATALOG, 1, 'after']], MEMBER],
  ['a project into another, by the owner', project, 11, 'into', [[[2], 11]]],
  ['a project into another, by a member', project, 11, 'into', 'ownerOnly', MEMBER],
  ['nothing comes before the shared project', project, 10, undefined, 'place'],
  ['a folder into itself', row, 21, 'into', 'itself'],
  ['a folder into its own subfolder', row, 22, 'after', 'itself'],
  ['a card into its own row', card, 22, 'into', 'itself'],
  ['a card beside a row', card, 11, 'after', 'place'],
])('%s', (_, moved, folderId, position, expected, rights = OWNER) => {
  const plan = planTreeDrop(moved, findTreePath(tree, folderId), position, rights)
  const steps =
    'refused' in plan
      ? plan.refused
      : plan.steps.map(({ ids, targetParentId, beside }) => [
          ids,
          targetParentId,
          ...(beside ? [beside.targetId, beside.position] : []),
        ])
  expect(steps).toEqual(expected)
})

test('below the tree folders become the last projects, files nothing', () => {
  const beside = { targetId: 1, position: 'after' }
  expect(planTailDrop(project, tree, MEMBER)).toEqual({ steps: [{ ids: [2], targetParentId: CATALOG, beside }] })
  expect(planTailDrop(file, tree, OWNER)).toEqual({ refused: 'place' })
  expect(planTailDrop(shots, tree, { ...OWNER, sharedCatalogId: 0 })).toEqual({ refused: 'place' })
})

test('a card takes what neither it nor a folder around it is', () => {
  expect(planCardDrop(file, { id: 22 }, [20, 21], MEMBER)).toEqual({ steps: [{ ids: [900], targetParentId: 22 }] })
  expect(planCardDrop(card, { id: 22 }, [20, 21], OWNER)).toEqual({ refused: 'itself' })
  expect(planCardDrop(row, { id: 22 }, [20, 21], OWNER)).toEqual({ refused: 'itself' })
  expect(planCardDrop(file, { id: 20, folderRole: 2 }, [], OWNER)).toEqual({ refused: 'place' })
})
