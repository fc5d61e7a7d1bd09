// What a drop in the drive would do. Asked while something is dragged, so that the user sees it before letting go.
import { type CloudTreeNode, type DriveSpace, isProjectNode } from '../document/cloud-tree'

export interface MovedEntry {
  id: number
  /** Undefined for a whole project. */
  space?: DriveSpace
  folder: boolean
  /** Shares its row with the folder before it, which lies in another space. */
  twin?: boolean
}

export interface MoveDrag {
  source: 'tree' | 'card'
  entries: readonly MovedEntry[]
  /** Of the folders among them, in every space. */
  folderIds: ReadonlySet<number>
  name: string
}

export type DropPosition = 'into' | 'before' | 'after'
export type DropRefusal = 'place' | 'itself' | 'ownerOnly'

export interface DropStep {
  ids: number[]
  targetParentId: number
  /** Where among the folders there. */
  beside?: { targetId: number; position: 'before' | 'after' }
}
export type DropPlan = { steps: DropStep[] } | { refused: DropRefusal }

export interface DropRights {
  /** The folder that all projects lie in; 0 while it isn't known. */
  sharedCatalogId: number
  isOwner: boolean
}

const refuse = (refused: DropRefusal): DropPlan => ({ refused })

/** Nothing comes before the shared project. */
export function treeDropPosition(
  { clientY, currentTarget }: { clientY: number; currentTarget: Element },
  node: CloudTreeNode,
): DropPosition | undefined {
  const { top, height } = currentTarget.getBoundingClientRect()
  const fraction = height > 0 ? (clientY - top) / height : 0.5
  if (fraction < 0.3) return node.shared ? undefined : 'before'
  return fraction > 0.7 ? 'after' : 'into'
}

type Target = Omit<DropStep, 'ids'>

/** A folder keeps to its own space where the row stands for several. */
function targetOf(
  path: readonly CloudTreeNode[],
  position: DropPosition,
  entry: MovedEntry,
  catalogId: number,
): Target {
  const row = path.at(-1) as CloudTreeNode
  const space = entry.space ?? 1
  if (isProjectNode(row)) {
    const { projectId = 0 } = row
    return position === 'into'
      ? { targetParentId: projectId }
      : { targetParentId: catalogId, beside: { targetId: projectId, position } }
  }
  if (position === 'into') return { targetParentId: row.folderIds[space] ?? row.id }
  const parentOfSpace = path.at(-2)?.folderIds[space]
  if (row.uploadType === space || !parentOfSpace)
    return { targetParentId: row.parentId || catalogId, beside: { targetId: row.id, position } }
  const twinId = row.folderIds[space]
  return { targetParentId: parentOfSpace, ...(twinId && { beside: { targetId: twinId, position } }) }
}

const isMoved = ({ id, projectId = 0, folderIds }: CloudTreeNode, moved: ReadonlySet<number>): boolean =>
  [id, projectId, ...Object.values(folderIds)].some((one) => moved.has(one))

/** The rows of moved folders and everything below them, which can't take them in. */
export const rowsWithin = (tree: readonly CloudTreeNode[], moved: ReadonlySet<number>, inside = false): Set<number> =>
  new Set(
    tree.flatMap((node) => {
      const blocked = inside || isMoved(node, moved)
      return [...(blocked ? [node.id] : []), ...rowsWithin(node.children, moved, blocked)]
    }),
  )

/** A drop on a row of the folder tree; `path` leads from the project to the row. */
export function planTreeDrop(
  { source, entries, folderIds }: MoveDrag,
  path: readonly CloudTreeNode[],
  position: DropPosition | undefined,
  { sharedCatalogId, isOwner }: DropRights,
): DropPlan {
  const row = path.at(-1)
  if (!row || !position || !entries.length) return refuse('place')
  if (source === 'card' && position !== 'into') return refuse('place')
  if (path.some((node) => isMoved(node, folderIds))) return refuse('itself')

  const steps = new Map<string, DropStep>()
  for (const entry of entries) {
    const target = targetOf(path, position, entry, sharedCatalogId)
    if (!(target.targetParentId > 0)) return refuse('place')
    // Each folder at that level becomes a project, and one row must not become two.
    if (entry.twin && target.targetParentId === sharedCatalogId) continue
    if (!entry.space && target.targetParentId !== sharedCatalogId && !isOwner) return refuse('ownerOnly')
    const key = `${target.targetParentId} ${target.beside?.targetId}`
    const step = steps.get(key)
    if (step) step.ids.push(entry.id)
    else steps.set(key, { ids: [entry.id], ...target })
  }
  return { steps: [...steps.values()] }
}

/** A drop below the tree brings folders to the level of the projects, behind the last one. */
export function planTailDrop(
  { entries, folderIds }: MoveDrag,
  projects: readonly CloudTreeNode[],
  { sharedCatalogId }: DropRights,
): DropPlan {
  if (!entries.length || !(sharedCatalogId > 0) || entries.some(({ folder }) => !folder)) return refuse('place')
  const last = projects.findLast(({ projectId = 0 }) => !folderIds.has(projectId))
  const targetId = last?.projectId ?? sharedCatalogId
  return {
    steps: [
      {
        ids: entries.filter(({ twin }) => !twin).map(({ id }) => id),
        targetParentId: sharedCatalogId,
        beside: { targetId, position: 'after' },
      },
    ],
  }
}

/** A drop on a folder's card; `aboveCard` are the folders that the card lies in. */
export function planCardDrop(
  { entries, folderIds }: MoveDrag,
  card: { id: number; folderRole?: number },
  aboveCard: readonly number[],
  { isOwner }: DropRights,
): DropPlan {
  if (!entries.length || !(card.id > 0) || (card.folderRole ?? 0) >= 2) return refuse('place')
  if ([card.id, ...aboveCard].some((id) => folderIds.has(id))) return refuse('itself')
  if (!isOwner && entries.some(({ space }) => !space)) return refuse('ownerOnly')
  return { steps: [{ ids: entries.map(({ id }) => id), targetParentId: card.id }] }
}
