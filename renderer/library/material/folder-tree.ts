import type { CloudItem } from '../../../common/records/cloud'
import { FOLDER_ROLE } from '../catalog/catalog-tree'

export interface FolderNode {
  id: number
  name: string
  parentId: number
  children: FolderNode[]
  childrenLoaded: boolean
}
/** What the walks through a tree read of its folders. */
export interface FolderBranch {
  id: number
  parentId: number
  children: readonly FolderBranch[]
}
type ParentMap = ReadonlyMap<number, number>

/** Without the folders of task outputs, which no list of material shows. */
export const toFolderTree = (
  folders: readonly Pick<CloudItem, 'id' | 'name' | 'parentId' | 'folderRole' | 'children'>[],
): FolderNode[] =>
  folders
    .filter(({ folderRole }) => folderRole !== FOLDER_ROLE.business)
    .map(({ id, name, parentId, children }) => ({
      id,
      name,
      parentId,
      children: toFolderTree(children ?? []),
      childrenLoaded: true,
    }))

const allNodes = (tree: readonly FolderBranch[]): FolderBranch[] =>
  tree.flatMap((node) => [node, ...allNodes(node.children)])

export const expandableFolderIds = (tree: readonly FolderBranch[]): Set<number> =>
  new Set(allNodes(tree).flatMap((node) => (node.children.length > 0 ? node.id : [])))

export const folderParentMap = (tree: readonly FolderBranch[]): Map<number, number> =>
  new Map(allNodes(tree).map((node) => [node.id, node.parentId]))

/** The folders above one, from its parent up to the root or to where the listing ends; circles are left. */
function* ancestorsOf(id: number, parents: ParentMap): Generator<number> {
  const seen = new Set([id])
  let parent = parents.get(id)
  while (parent && !seen.has(parent)) {
    yield parent
    seen.add(parent)
    parent = parents.get(parent)
  }
}

export const isFolderDescendant = (folderId: number, ancestorId: number, parents: ParentMap): boolean =>
  [...ancestorsOf(folderId, parents)].includes(ancestorId)

/** Without what is selected together with a folder above it. */
export function dropNestedSelections(
  ids: readonly number[],
  items: readonly Pick<CloudItem, 'id' | 'parentId'>[],
): number[] {
  const parents = new Map(items.map((item) => [item.id, item.parentId]))
  const selected = new Set(ids)
  return ids.filter((id) => ![...ancestorsOf(id, parents)].some((ancestor) => selected.has(ancestor)))
}
