import { type CatalogNode, catalogChildren, findCatalogNode, isCatalogDescendant } from './catalog-tree'

export type CatalogDropPosition = 'before' | 'after' | 'into'

export const dropTargetParentId = (target: CatalogNode, position: CatalogDropPosition): number =>
  position === 'into' ? target.id : target.parentId

/** Where a drop at this height of a row would go; nothing comes before the shared catalog. */
export function catalogDropPosition(
  { clientY, currentTarget }: { clientY: number; currentTarget: Element },
  node: CatalogNode,
  catalogs: readonly CatalogNode[],
  draggedId: number,
): CatalogDropPosition | undefined {
  const { top, height } = currentTarget.getBoundingClientRect()
  const fraction = height > 0 ? (clientY - top) / height : 0.5
  if (node.shared) return fraction < 0.4 ? undefined : 'after'
  if (isCatalogDescendant(catalogs, node.id, draggedId)) return fraction < 0.5 ? 'before' : 'after'
  if (fraction < 0.28) return 'before'
  return fraction > 0.72 ? 'after' : 'into'
}

export function canDropCatalog(
  catalogs: readonly CatalogNode[],
  sourceId: number,
  targetId: number,
  position: CatalogDropPosition | undefined,
): position is CatalogDropPosition {
  const source = findCatalogNode(catalogs, sourceId)
  const target = findCatalogNode(catalogs, targetId)
  if (!position || !source || !target || source === target) return false
  if (source.shared || source.locked || source.project) return false
  if (target.business || (target.locked && position !== 'into') || (target.project && position === 'into')) return false
  if (isCatalogDescendant(catalogs, sourceId, targetId) || (target.shared && position !== 'after')) return false
  const parentId = dropTargetParentId(target, position)
  return parentId === source.parentId || !catalogs.some(({ id, shared }) => shared && id === parentId)
}

/** The new order of the parent's children, the shared catalog first at the top. */
export function orderAfterDrop(
  catalogs: readonly CatalogNode[],
  sourceId: number,
  target: CatalogNode,
  position: 'before' | 'after',
): number[] {
  const ids = catalogChildren(catalogs, target.parentId)
    .map(({ id }) => id)
    .filter((id) => id !== sourceId)
  const place = Math.max(0, ids.indexOf(target.id)) + (position === 'after' ? 1 : 0)
  const ordered = ids.toSpliced(place, 0, sourceId)
  const sharedId = target.parentId === 0 ? catalogs.find(({ shared }) => shared)?.id : undefined
  return sharedId === undefined ? ordered : [sharedId, ...ordered.filter((id) => id !== sharedId)]
}
