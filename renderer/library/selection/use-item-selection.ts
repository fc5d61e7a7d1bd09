import { type KeyboardEvent, type MouseEvent, type RefObject, useCallback, useMemo, useState } from 'react'
import type { VirtualGridHandle } from '../grid/virtual-grid'
import { isMultiClick } from '../material/cloud-item'
import {
  type ItemSelection,
  NO_SELECTION,
  neighbourOf,
  selectByBand,
  selectByClick,
  selectOnly,
} from './item-selection'

export interface ItemSelectionOptions {
  /** All items in the order of the grid. */
  listed: readonly number[]
  /** What is selected together with them and stands outside the grid. */
  beside?: readonly number[]
  grid: RefObject<VirtualGridHandle | null>
  /** How many cells of the grid stand before the first item. */
  cellsBefore: number
}

const NOTHING: readonly number[] = []

/**
 * What is selected in a grid of cards, by click, band and keys. A search, another order of pages or a colleague may take
 * selected things off the screen. No action may mean them then, so they only count again once they are back.
 */
export function useItemSelection({ listed, beside = NOTHING, grid, cellsBefore }: ItemSelectionOptions) {
  const [selection, setSelection] = useState<ItemSelection<number>>(NO_SELECTION)
  const selected: ReadonlySet<number> = useMemo(
    () => new Set([...listed, ...beside].filter((id) => selection.ids.has(id))),
    [selection, listed, beside],
  )

  const onCardClick = (id: number, event?: MouseEvent) => {
    if (isMultiClick(event?.detail)) return
    const modifiers = { toggle: !!(event?.ctrlKey || event?.metaKey), range: !!event?.shiftKey }
    setSelection((now) => selectByClick(now, id, listed, modifiers))
  }

  const selectAll = () => setSelection({ ids: new Set(listed), anchor: listed[0] ?? null })

  /** Ctrl+A and the arrows. Answers whether the key was one of them. */
  const onGridKey = (event: KeyboardEvent<HTMLElement>): boolean => {
    const held = event.ctrlKey || event.metaKey
    if (held && event.key.toLowerCase() === 'a') selectAll()
    else {
      const focused = Number(event.target instanceof HTMLElement && event.target.dataset.cloudItemId) || null
      const next = neighbourOf(listed, focused ?? selection.anchor, event.key, grid.current?.columns() ?? 1)
      if (next === undefined || held) return false
      setSelection((now) =>
        event.shiftKey ? selectByClick(now, next, listed, { toggle: false, range: true }) : selectOnly(next),
      )
      focusCard(event.currentTarget, next)
    }
    event.preventDefault()
    return true
  }
  const focusCard = (container: HTMLElement, id: number) => {
    grid.current?.scrollToIndex(cellsBefore + listed.indexOf(id))
    // The card may only be drawn once the grid has scrolled.
    requestAnimationFrame(() =>
      requestAnimationFrame(() => container.querySelector<HTMLElement>(`[data-cloud-item-id="${id}"]`)?.focus()),
    )
  }

  const clear = useCallback(() => setSelection((now) => (now.ids.size || now.anchor !== null ? NO_SELECTION : now)), [])
  const only = useCallback((id: number) => setSelection(selectOnly(id)), [])
  /** For what stands for an item outside the grid. */
  const toggle = (id: number) => setSelection((now) => selectByClick(now, id, listed, { toggle: true, range: false }))
  const onBand = useCallback(
    (ids: number[], additive: boolean) => setSelection((now) => selectByBand(now, ids, additive)),
    [],
  )
  /** What an action on a card means: the whole selection when the card belongs to it. */
  const chosenWith = (id: number): number[] => (selected.has(id) ? [...selected] : [id])
  return { selected, chosenWith, onCardClick, onGridKey, selectAll, onBand, clear, only, toggle }
}
