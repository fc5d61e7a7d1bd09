import { type DragEvent, useRef, useState } from 'react'
import { CLOUD_MOVE_MIME } from '../../../../common/material'
import type { CloudItem } from '../../../../common/records/cloud'
import {
  type DropPlan,
  type DropPosition,
  type DropRefusal,
  type MoveDrag,
  type MovedEntry,
  planCardDrop,
  planTailDrop,
  planTreeDrop,
  treeDropPosition,
} from '../changes/drop-plan'
import type { DriveChanges } from '../changes/use-drive-changes'
import type { CloudDrive } from '../document/cloud-drive'
import { type CloudTreeNode, DRIVE_SPACES, spaceOf, type TreeRow } from '../document/cloud-tree'
import { setDragGhost } from './drag-ghost'

const CLOUD_MOVE_PREFIX = 'cloud-move:'

/** What the user sees before letting go. */
export interface DropHint {
  /** Of the row or card; "tail" for the empty part below the tree. */
  target: number | 'tail'
  position: DropPosition
  refused?: DropRefusal
}

function draggedNode({ id, projectId, folderIds, uploadType }: CloudTreeNode): MovedEntry[] {
  if (projectId) return [{ id: projectId, folder: true }]
  const twins = DRIVE_SPACES.filter((space) => space !== uploadType && folderIds[space])
  return [
    { id, space: uploadType, folder: true },
    ...twins.map((space) => ({ id: folderIds[space] ?? 0, space, folder: true, twin: true })),
  ]
}

const dragOf = (source: MoveDrag['source'], entries: readonly MovedEntry[], name: string): MoveDrag => ({
  source,
  entries,
  folderIds: new Set(entries.flatMap(({ id, folder }) => (folder ? id : []))),
  name,
})

export const cardsToMove = (items: readonly CloudItem[]): MoveDrag =>
  dragOf(
    'card',
    items.map(({ id, uploadType, folder }) => ({ id, space: spaceOf(uploadType), folder })),
    items[0]?.name ?? '',
  )

/** Files and folders on their way to another folder, from the tree or the grid to either. */
export function useMoveDrag(drive: CloudDrive, changes: DriveChanges, isOwner: boolean) {
  const drag = useRef<MoveDrag | null>(null)
  const [hint, setHint] = useState<DropHint | null>(null)
  const [source, setSource] = useState<ReadonlySet<number>>()

  const begin = (event: DragEvent, next: MoveDrag) => {
    event.stopPropagation()
    if (!next.entries.length || drive.state.recycleMode) return event.preventDefault()
    drag.current = next
    const { dataTransfer } = event
    const ids = next.entries.map(({ id }) => id)
    dataTransfer.effectAllowed = 'move'
    dataTransfer.setData('text/plain', CLOUD_MOVE_PREFIX + ids.join())
    // By this type a drop of files can tell it from files of the system.
    dataTransfer.setData(CLOUD_MOVE_MIME, ids.join())
    setDragGhost(dataTransfer, next)
    // Changed at once, the element would end its own drag.
    setTimeout(() => setSource(new Set(ids)))
  }
  const end = () => {
    drag.current = null
    setHint(null)
    setSource(undefined)
  }

  const show = (next: DropHint | null) =>
    setHint((now) =>
      now?.target === next?.target && now?.position === next?.position && now?.refused === next?.refused ? now : next,
    )
  const rights = () => ({ sharedCatalogId: drive.folders.state.sharedCatalogId, isOwner })

  /** `plan` says what a drop here would do. */
  const over = (event: DragEvent, target: DropHint['target'], position: DropPosition | undefined, plan: DropPlan) => {
    event.stopPropagation()
    const refused = 'refused' in plan ? plan.refused : undefined
    show({ target, position: position ?? 'into', refused })
    if (refused) return
    event.preventDefault()
    event.dataTransfer.dropEffect = 'move'
  }
  const drop = (event: DragEvent, plan: DropPlan) => {
    event.preventDefault()
    event.stopPropagation()
    const count = drag.current?.entries.filter(({ twin }) => !twin).length ?? 0
    end()
    if ('steps' in plan) void changes.move(plan.steps, count)
  }
  const leave = (event: DragEvent) => {
    const entered = event.relatedTarget
    if (!(entered instanceof Node && event.currentTarget.contains(entered))) show(null)
  }

  const rowPlan = (event: DragEvent, { node, path }: TreeRow, moved: MoveDrag) => {
    const position = treeDropPosition(event, node)
    return [position, planTreeDrop(moved, path, position, rights())] as const
  }
  const cardPlan = (item: CloudItem, moved: MoveDrag) => {
    const { place } = drive
    const above = place ? place.crumbs.map(({ id }) => id) : []
    return place ? planCardDrop(moved, item, above, rights()) : ({ refused: 'place' } as const)
  }

  return {
    hint,
    /** The entries that are being dragged. */
    source,
    end,
    leave,
    startRows: (event: DragEvent, nodes: readonly CloudTreeNode[]) =>
      begin(event, dragOf('tree', nodes.flatMap(draggedNode), nodes[0]?.name ?? '')),
    startCards: (event: DragEvent, items: readonly CloudItem[]) => begin(event, cardsToMove(items)),
    overRow(event: DragEvent, row: TreeRow) {
      if (drag.current) over(event, row.node.id, ...rowPlan(event, row, drag.current))
    },
    dropOnRow(event: DragEvent, row: TreeRow) {
      if (drag.current) drop(event, rowPlan(event, row, drag.current)[1])
    },
    overTail(event: DragEvent) {
      if (drag.current) over(event, 'tail', 'after', planTailDrop(drag.current, drive.folders.state.tree, rights()))
    },
    dropOnTail(event: DragEvent) {
      if (drag.current) drop(event, planTailDrop(drag.current, drive.folders.state.tree, rights()))
    },
    overCard(event: DragEvent, item: CloudItem) {
      if (drag.current) over(event, item.id, 'into', cardPlan(item, drag.current))
    },
    dropOnCard(event: DragEvent, item: CloudItem) {
      if (drag.current) drop(event, cardPlan(item, drag.current))
    },
  }
}

export type MoveDragState = ReturnType<typeof useMoveDrag>
