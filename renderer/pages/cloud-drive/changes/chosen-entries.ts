import type { CloudItem } from '../../../../common/records/cloud'
import { FOLDER_ROLE } from '../../../library/catalog/catalog-tree'
import { dropNestedSelections, folderParentMap } from '../../../library/material/folder-tree'
import type { CloudDrive } from '../document/cloud-drive'
import { type CloudTreeNode, findTreeNode } from '../document/cloud-tree'
import type { ChosenEntries } from './drive-dialog'

export const chosenRow = (node: CloudTreeNode): ChosenEntries => ({
  ids: node.projectId ? [node.projectId] : Object.values(node.folderIds),
  count: 1,
  what: 'folders',
  project: node.projectId ? node.name : undefined,
})

export function chosenItems(items: readonly CloudItem[]): ChosenEntries {
  const folders = items.filter(({ folder }) => folder).length
  const what = folders === items.length ? 'folders' : folders ? 'mixed' : 'files'
  return { ids: items.map(({ id }) => id), count: items.length, what }
}

/**
 * Selected cards, and selected rows of the tree, as far as they are still there. Folders that belong to the drive itself
 * stay out, and so does what lies in a folder that is chosen as well.
 */
export function chosenOnPage({ listing, folders }: CloudDrive, selected: readonly number[]): ChosenEntries {
  const { items } = listing.state
  const { tree } = folders.state
  const parents = [...folderParentMap(tree)].map(([id, parentId]) => ({ id, parentId }))
  const chosen = dropNestedSelections(selected, [...items, ...parents]).flatMap((id) => {
    const item = items.find((one) => one.id === id)
    if (item) return (item.folderRole ?? 0) < FOLDER_ROLE.contentRoot ? chosenItems([item]) : []
    const node = findTreeNode(tree, id)
    return node ? chosenRow(node) : []
  })
  const kinds = new Set(chosen.map(({ what }) => what))
  return {
    ids: [...new Set(chosen.flatMap(({ ids }) => ids))],
    count: chosen.length,
    what: kinds.size === 1 ? (chosen[0]?.what ?? 'mixed') : 'mixed',
  }
}
