import type { CloudItem } from '../../../../common/records/cloud'
import { FOLDER_ROLE } from '../../../library/catalog/catalog-tree'
import { isMediaFile } from '../../../library/material/cloud-item'
import type { CloudTreeNode } from '../document/cloud-tree'
import { PAGE_SIZE } from '../document/remote-list'

export function named<Item extends Pick<CloudItem, 'name'>>(items: readonly Item[], keyword: string): readonly Item[] {
  const wanted = keyword.trim().toLowerCase()
  return wanted ? items.filter(({ name }) => name.toLowerCase().includes(wanted)) : items
}

/** Folders stand as their rows do in the tree, before the files. */
function orderLikeTree(items: readonly CloudItem[], rows: readonly CloudTreeNode[]): readonly CloudItem[] {
  if (!rows.length) return items
  const places = new Map(rows.map(({ name }, place) => [name, place]))
  const placeOf = ({ name }: CloudItem) => places.get(name) ?? rows.length
  const folders = items.filter(({ folder }) => folder).sort((a, b) => placeOf(a) - placeOf(b))
  return [...folders, ...items.filter(({ folder }) => !folder)]
}

/** What a listing shows of an answer; `openRow` is the tree's row of the open folder. */
export function visibleItems(
  items: readonly CloudItem[],
  keyword: string,
  openRow: CloudTreeNode | undefined,
): readonly CloudItem[] {
  const shown = items.filter((item) => (item.folder ? item.folderRole !== FOLDER_ROLE.business : isMediaFile(item)))
  return orderLikeTree(named(shown, keyword), openRow?.children ?? [])
}

/** With one page alone, what it shows is all there is. */
export const listTotal = (visible: readonly CloudItem[], fileCount: number): number =>
  fileCount <= PAGE_SIZE ? visible.length : fileCount
