import { type RefObject, useEffect, useState } from 'react'
import { useLatest } from '../../ui/use-latest'
import {
  type BandPoint,
  type BandRect,
  edgeScrollStep,
  rectFromPoints,
  rectsIntersect,
  toContainerRect,
  toContentPoint,
} from './band-geometry'

const MOVE_THRESHOLD = 4
const ACTIVE_CLASS = 'is-rubber-band-active'
const INTERACTIVE = 'button, a, input, textarea, label, [contenteditable]'
const START = '[data-rubber-band-start]'

export interface SelectionModifiers {
  meta: boolean
  ctrl: boolean
  shift: boolean
}

export interface RubberBandSelectionOptions<Id> {
  /** The grid; it may appear later. */
  containerRef: RefObject<HTMLElement | null>
  /** What scrolls, when it is not the grid itself. */
  scrollRef?: RefObject<HTMLElement | null>
  itemSelector: string
  getItemId: (element: HTMLElement) => Id
  enabled?: boolean
  /** Give another value when the container was drawn anew. */
  rebindKey?: unknown
  onSelectItem?: (id: Id, modifiers: SelectionModifiers) => void
  /** In the order of the items; with Ctrl or Cmd held they join what is selected. */
  onSelection: (ids: Id[], additive: boolean) => void
  onClear?: () => void
  /** For grids that draw only what is near: all items that the band touches, drawn or not. */
  idsInRect?: (rect: BandRect) => Id[]
}

interface Press<Id> {
  pointerId: number
  start: BandPoint
  startInContent: BandPoint
  last: BandPoint
  item: { id: Id } | null
  additive: boolean
  active: boolean
}

const distance = (a: BandPoint, b: BandPoint) => Math.hypot(a.x - b.x, a.y - b.y)
const pointOf = ({ clientX, clientY }: PointerEvent): BandPoint => ({ x: clientX, y: clientY })

/** Selects by a rectangle drawn over a grid. Answers the rectangle in content coordinates, for the host to draw. */
export function useRubberBandSelection<Id>(options: RubberBandSelectionOptions<Id>): { rect: BandRect | null } {
  const { containerRef, enabled = true, rebindKey } = options
  const [rect, setRect] = useState<BandRect | null>(null)
  const latest = useLatest(options)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another key binds anew
  useEffect(() => {
    if (!enabled) return
    let unbind: (() => void) | undefined
    let frame = requestAnimationFrame(function find() {
      const container = containerRef.current
      if (container) unbind = bindRubberBand(container, () => latest.current, setRect)
      else frame = requestAnimationFrame(find)
    })
    return () => {
      cancelAnimationFrame(frame)
      unbind?.()
    }
  }, [containerRef, enabled, rebindKey, latest])

  return { rect }
}

function bindRubberBand<Id>(
  container: HTMLElement,
  options: () => RubberBandSelectionOptions<Id>,
  show: (rect: BandRect | null) => void,
): () => void {
  let press: Press<Id> | null = null
  let frame = 0
  const bandOf = ({ startInContent, last }: Press<Id>) =>
    rectFromPoints(startInContent, toContentPoint(container, last))

  const scrollAtEdges = () => {
    if (!press?.active) return
    const scroller = options().scrollRef?.current ?? container
    const { left, right, top, bottom } = scroller.getBoundingClientRect()
    const before = [scroller.scrollLeft, scroller.scrollTop]
    scroller.scrollBy(edgeScrollStep(press.last.x, left, right), edgeScrollStep(press.last.y, top, bottom))
    if (scroller.scrollLeft !== before[0] || scroller.scrollTop !== before[1]) show(bandOf(press))
    frame = requestAnimationFrame(scrollAtEdges)
  }

  const end = () => {
    cancelAnimationFrame(frame)
    if (press && container.hasPointerCapture(press.pointerId)) container.releasePointerCapture(press.pointerId)
    container.classList.remove(ACTIVE_CLASS)
    press = null
    show(null)
  }

  const onDown = (event: PointerEvent) => {
    const { target } = event
    if (event.button !== 0 || !(target instanceof Element)) return
    const control = target.closest(INTERACTIVE)
    if (control && container.contains(control) && !target.closest(START)) return
    const { itemSelector, getItemId } = options()
    const item = target.closest<HTMLElement>(itemSelector)
    const start = pointOf(event)
    press = {
      pointerId: event.pointerId,
      start,
      startInContent: toContentPoint(container, start),
      last: start,
      item: item && container.contains(item) ? { id: getItemId(item) } : null,
      additive: event.ctrlKey || event.metaKey,
      active: false,
    }
  }

  const onMove = (event: PointerEvent) => {
    if (!press || press.item || event.pointerId !== press.pointerId) return
    press.last = pointOf(event)
    if (!press.active) {
      if (distance(press.start, press.last) < MOVE_THRESHOLD) return
      press.active = true
      try {
        container.setPointerCapture(press.pointerId)
      } catch {
        // Without it the band still follows, through the window's events.
      }
      container.classList.add(ACTIVE_CLASS)
      getSelection()?.removeAllRanges()
      frame = requestAnimationFrame(scrollAtEdges)
    }
    event.preventDefault()
    show(bandOf(press))
  }

  const onUp = (event: PointerEvent) => {
    if (!press || event.pointerId !== press.pointerId) return
    const finished = press
    const released = event.type === 'pointerup'
    // A cancelled pointer has no place of its own.
    const moved = distance(finished.start, released ? pointOf(event) : finished.last) >= MOVE_THRESHOLD
    const band = bandOf(finished)
    end()
    const { itemSelector, getItemId, idsInRect, ...on } = options()
    if (finished.active && moved) {
      const drawn = () =>
        [...container.querySelectorAll<HTMLElement>(itemSelector)]
          .filter((element) => rectsIntersect(toContainerRect(container, element), band))
          .map(getItemId)
      on.onSelection(idsInRect ? idsInRect(band) : drawn(), finished.additive)
    } else if (finished.item) {
      // The card's own drag cancels the pointer, which is no click.
      const modifiers = { meta: event.metaKey, ctrl: event.ctrlKey, shift: event.shiftKey }
      if (released && !moved) on.onSelectItem?.(finished.item.id, modifiers)
    } else if (!finished.additive) on.onClear?.()
  }

  const stop = new AbortController()
  container.addEventListener('pointerdown', onDown, { signal: stop.signal })
  window.addEventListener('pointermove', onMove, { signal: stop.signal })
  window.addEventListener('pointerup', onUp, { signal: stop.signal })
  window.addEventListener('pointercancel', onUp, { signal: stop.signal })
  return () => {
    stop.abort()
    end()
  }
}
