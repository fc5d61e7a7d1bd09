import { type DragEvent, useState } from 'react'
import { CATALOG_ID_MIME } from '../../../common/material'
import { useI18n } from '../../i18n/locale'
import { useToast } from '../../ui/toast/toast'
import {
  type CatalogDropPosition,
  canDropCatalog,
  catalogDropPosition,
  dropTargetParentId,
  orderAfterDrop,
} from './catalog-drop'
import { type CatalogNode, findCatalogNode } from './catalog-tree'
import type { useCatalogActions } from './use-catalog-actions'

export interface CatalogDropHint {
  id: number
  position: CatalogDropPosition
}

export interface CatalogDragOptions {
  enabled: boolean
  catalogs: readonly CatalogNode[]
  sharedCatalogId: number
  load: () => Promise<unknown>
  actions: ReturnType<typeof useCatalogActions>
}

/** Moves and reorders folders by hand. */
export function useCatalogDrag({ enabled, catalogs, sharedCatalogId, load, actions }: CatalogDragOptions) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [draggedId, setDraggedId] = useState(0)
  const [hint, setHint] = useState<CatalogDropHint | null>(null)
  const { run, need, succeed, busy } = actions

  const end = () => {
    setDraggedId(0)
    setHint(null)
  }
  const showHint = (id: number, position: CatalogDropPosition) =>
    setHint((shown) => (shown?.id === id && shown.position === position ? shown : { id, position }))

  const move = async (target: CatalogNode, position: CatalogDropPosition) => {
    const source = findCatalogNode(catalogs, draggedId)
    end()
    if (!source || busy || !canDropCatalog(catalogs, source.id, target.id, position)) return
    const parentId = dropTargetParentId(target, position)
    const changesParent = parentId !== source.parentId
    if (changesParent && sharedCatalogId > 0 && parentId === sharedCatalogId) {
      toast(t('catalogPicker.cannotMoveShared'))
      return
    }
    await run(async () => {
      const { cloud } = window
      if (changesParent)
        need(await cloud.move({ ids: [source.id], targetParentId: parentId }), 'catalogPicker.moveFailed')
      if (position !== 'into') {
        const ids = orderAfterDrop(catalogs, source.id, target, position)
        const sorted = await cloud.sortFolders({ parentId, ids })
        // Once the folder has moved, its place among the others is not worth an error.
        if (!changesParent) need(sorted, 'catalogPicker.sortFailed')
      }
      await load()
      succeed(changesParent || position === 'into' ? 'catalogPicker.moved' : 'catalogPicker.reordered')
    }, 'catalogPicker.dragFailed')
  }

  const take = (event: DragEvent) => {
    event.preventDefault()
    event.stopPropagation()
    event.dataTransfer.dropEffect = 'move'
  }

  const rowHandlers = (node: CatalogNode) => ({
    draggable: !(node.shared || node.locked || node.project || busy),
    onDragStart(event: DragEvent) {
      event.stopPropagation()
      event.dataTransfer.setData(CATALOG_ID_MIME, String(node.id))
      event.dataTransfer.effectAllowed = 'move'
      setDraggedId(node.id)
    },
    onDragEnd: end,
    onDragOver(event: DragEvent) {
      if (!draggedId) return
      event.stopPropagation()
      const position = catalogDropPosition(event, node, catalogs, draggedId)
      if (canDropCatalog(catalogs, draggedId, node.id, position)) {
        take(event)
        showHint(node.id, position)
      } else setHint(null)
    },
    onDragLeave(event: DragEvent) {
      const entered = event.relatedTarget
      if (!(entered instanceof Node && event.currentTarget.contains(entered)))
        setHint((shown) => (shown?.id === node.id ? null : shown))
    },
    onDrop(event: DragEvent) {
      if (!draggedId) return
      take(event)
      const position = hint?.id === node.id ? hint.position : catalogDropPosition(event, node, catalogs, draggedId)
      if (position) void move(node, position)
      else end()
    },
  })

  /** The empty part below the rows takes a nested folder to the end of the top level. */
  const last = catalogs.at(-1)
  const takesToEnd =
    last && findCatalogNode(catalogs, draggedId)?.parentId && canDropCatalog(catalogs, draggedId, last.id, 'after')
      ? last
      : undefined
  const listHandlers = {
    onDragOver(event: DragEvent) {
      if (!takesToEnd) return
      take(event)
      showHint(takesToEnd.id, 'after')
    },
    onDrop(event: DragEvent) {
      if (!takesToEnd) return
      take(event)
      void move(takesToEnd, 'after')
    },
  }

  return enabled ? { draggedId, hint, rowHandlers, listHandlers } : undefined
}
