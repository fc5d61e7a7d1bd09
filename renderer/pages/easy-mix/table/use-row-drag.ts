// Rows of the script page change places: by dragging them, or with the arrow keys.
import {
  type KeyboardEvent,
  type PointerEvent,
  useCallback,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { registerBeforeQuitHook } from '../../../shell/before-quit'
import { useOverlayContainer } from '../../../ui/kit/page-overlay'
import { useLatest } from '../../../ui/use-latest'
import { isSameOrder, moveShot, orderLike } from '../document/change-shots'
import { createRowDragGhost, placeDragGhost } from './row-ghost'

const DRAG_THRESHOLD = 4
const OUTSIDE_WINDOW = 12
const SCROLL_EDGE = 56
const SCROLL_STEP = 12
/** After the last arrow key the order is saved. */
const KEY_PAUSE_MS = 600

export interface RowDragOptions {
  shots: readonly TaskShot[]
  /** The scrolling box around the rows. */
  board: React.RefObject<HTMLElement | null>
  onSave: (ordered: readonly TaskShot[]) => unknown
}

interface ShotRowDrag {
  pointerId: number
  shotId: string
  row: HTMLElement
  from: { x: number; y: number }
  /** Of the pointer inside the row. */
  grip: { x: number; y: number }
  last: { x: number; y: number }
  ghost?: HTMLElement
  frame?: number
  stop: AbortController
}

const rowsIn = (board: HTMLElement): HTMLElement[] => [...board.querySelectorAll<HTMLElement>('[data-shot-id]')]

/** How many of the other rows have their middle above the pointer. */
function placeAt(board: HTMLElement, shotId: string, y: number): number {
  const others = rowsIn(board).filter((row) => row.dataset.shotId !== shotId)
  const below = others.findIndex((row) => {
    const { top, height } = row.getBoundingClientRect()
    return top + height / 2 > y
  })
  return below < 0 ? others.length : below
}

const rowAt = (board: HTMLElement, y: number): string | undefined =>
  rowsIn(board).find((row) => {
    const { top, bottom } = row.getBoundingClientRect()
    return y >= top && y < bottom
  })?.dataset.shotId

export function useRowDrag(options: RowDragOptions) {
  const overlay = useOverlayContainer()
  const latest = useLatest({ ...options, overlay })
  /** Ids in the order that is shown in place of the saved one. The shots themselves change while somebody types. */
  const [ids, setIds] = useState<readonly string[]>()
  const { shots } = options
  const order = useMemo(() => ids && orderLike(shots, ids), [shots, ids])
  const [marks, setMarks] = useState<{ dragged?: string; over?: string }>({})
  const drag = useRef<ShotRowDrag>(undefined)
  const shown = useRef<readonly string[]>(undefined)
  const keyTimer = useRef(0)

  const show = useCallback((next: readonly string[] | undefined) => {
    shown.current = next
    setIds(next)
  }, [])
  const shownShots = useCallback(() => {
    const { shots } = latest.current
    return shown.current ? orderLike(shots, shown.current) : shots
  }, [latest])
  const commit = useCallback(() => {
    const ordered = shownShots()
    const { shots, onSave } = latest.current
    // The save shows the order until the answer is there.
    const saved = isSameOrder(ordered, shots) ? undefined : onSave(ordered)
    show(undefined)
    return saved
  }, [latest, shownShots, show])
  const stopKeyPause = useCallback(() => {
    const wasPausing = keyTimer.current > 0
    clearTimeout(keyTimer.current)
    keyTimer.current = 0
    return wasPausing
  }, [])
  /** Rows that were moved by key and not saved yet. */
  const commitKeys = useCallback(async () => {
    if (stopKeyPause()) await commit()
  }, [stopKeyPause, commit])

  const move = useCallback(
    (shotId: string, place: number) => {
      const current = shownShots()
      const next = moveShot(current, shotId, place)
      if (next !== current) show(next.map((shot) => shot.shotId))
    },
    [shownShots, show],
  )

  const end = useCallback(
    (keeps: boolean) => {
      const { current } = drag
      drag.current = undefined
      if (!current) return
      current.stop.abort()
      cancelAnimationFrame(current.frame ?? 0)
      current.ghost?.remove()
      document.body.classList.remove('is-shot-dragging')
      setMarks({})
      if (keeps) commit()
      else show(undefined)
    },
    [commit, show],
  )
  useLayoutEffect(
    () => () => {
      end(false)
      void commitKeys()
    },
    [end, commitKeys],
  )
  useEffect(() => registerBeforeQuitHook(commitKeys), [commitKeys])

  const follow = useCallback(() => {
    const { current } = drag
    const board = latest.current.board.current
    if (!current || !board) return
    const { last, shotId } = current
    move(shotId, placeAt(board, shotId, last.y))
  }, [latest, move])

  /** In every frame: near an edge the rows go on moving below a pointer that rests. */
  const scroll = useCallback(() => {
    const { current } = drag
    const board = latest.current.board.current
    if (!current?.ghost || !board) return
    const { top, bottom } = board.getBoundingClientRect()
    const before = board.scrollTop
    if (current.last.y < top + SCROLL_EDGE) board.scrollTop -= SCROLL_STEP
    else if (current.last.y > bottom - SCROLL_EDGE) board.scrollTop += SCROLL_STEP
    if (board.scrollTop !== before) follow()
    const over = rowAt(board, current.last.y)
    setMarks((known) => (known.over === over ? known : { dragged: current.shotId, over }))
    current.frame = requestAnimationFrame(scroll)
  }, [latest, follow])

  const moveShotRowDrag = useCallback(
    (event: globalThis.PointerEvent) => {
      const { current } = drag
      if (!current || event.pointerId !== current.pointerId) return
      const { clientX: x, clientY: y } = event
      current.last = { x, y }
      if (!current.ghost) {
        if (Math.hypot(x - current.from.x, y - current.from.y) < DRAG_THRESHOLD) return
        current.ghost = createRowDragGhost(current.row)
        latest.current.overlay.append(current.ghost)
        document.body.classList.add('is-shot-dragging')
        setMarks({ dragged: current.shotId })
        current.frame = requestAnimationFrame(scroll)
      }
      placeDragGhost(current.ghost, x - current.grip.x, y - current.grip.y)
      const outside = Math.max(-x, -y, x - window.innerWidth, y - window.innerHeight)
      if (outside > OUTSIDE_WINDOW) end(true)
      else follow()
    },
    [latest, scroll, follow, end],
  )

  const startShotRowDrag = useCallback(
    (shotId: string, event: PointerEvent<HTMLElement>) => {
      const pressed = event.target instanceof Element ? event.target.closest('button') : null
      const row = event.currentTarget.closest<HTMLElement>('[data-shot-id]')
      if (event.button !== 0 || !row || (pressed && !pressed.hasAttribute('data-drag-grip'))) return
      event.preventDefault()
      end(false)
      stopKeyPause()
      const { left, top, width, height } = row.getBoundingClientRect()
      const point = { x: event.clientX, y: event.clientY }
      const stop = new AbortController()
      const { signal } = stop
      const { pointerId } = event
      const within = (value: number, size: number) => Math.min(Math.max(value, 0), size)
      const grip = { x: within(point.x - left, width), y: within(point.y - top, height) }
      drag.current = { pointerId, shotId, row, from: point, grip, last: point, stop }
      window.addEventListener('pointermove', moveShotRowDrag, { signal })
      window.addEventListener('pointerup', (up) => up.pointerId === pointerId && end(true), { signal })
      window.addEventListener('pointercancel', () => end(false), { signal })
      window.addEventListener('blur', () => end(false), { signal })
      window.addEventListener('keydown', ({ key }) => key === 'Escape' && end(false), { signal })
    },
    [end, stopKeyPause, moveShotRowDrag],
  )

  const moveRowByKey = useCallback(
    (shotId: string, event: KeyboardEvent<HTMLElement>) => {
      const step = { ArrowUp: -1, ArrowDown: 1 }[event.key]
      const current = shownShots()
      const place = current.findIndex((shot) => shot.shotId === shotId) + (step ?? 0)
      if (!step || place < 0 || place >= current.length) return
      event.preventDefault()
      move(shotId, place)
      const grip = event.currentTarget
      requestAnimationFrame(() => {
        grip.focus()
        grip.scrollIntoView({ block: 'nearest' })
      })
      stopKeyPause()
      keyTimer.current = window.setTimeout(commitKeys, KEY_PAUSE_MS)
      // Whoever clicks on to the next step takes the new order along.
      window.addEventListener('pointerdown', commitKeys, { capture: true, once: true })
    },
    [shownShots, move, stopKeyPause, commitKeys],
  )
  return useMemo(
    () => ({ order, ...marks, startShotRowDrag, moveRowByKey }),
    [order, marks, startShotRowDrag, moveRowByKey],
  )
}

export type RowDrag = ReturnType<typeof useRowDrag>
