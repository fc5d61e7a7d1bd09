import { type KeyboardEvent, type MouseEvent, type PointerEvent, useEffect, useRef } from 'react'
import { useLatest } from '../../ui/use-latest'
import { add, type Box, distance, type Grip, type Point, subtract, turn } from './geometry'
import type { Follow, Press } from './overlay-edits'

/** So far a press is a click. */
const START_PX = 3
const KEY_STEP_PX = 4
const KEY_TURN_DEGREES = 1
/** With Shift. */
const FAST = 5
const ARROWS: Partial<Record<string, Point>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
}

export interface GestureOptions {
  box: Box
  /** How far an arrow key moves the box, in pixels. */
  keyStep?: Point
  begin: (press: Press) => Follow
  /** Around everything that one gesture changes, which is undone as one. */
  onStart: () => void
  onEnd: () => void
}

interface Gesture {
  pointer: number
  from: Point
  follow: Follow
  hasBegun: boolean
  to?: Point
}

/** The stage is the element that the overlay is placed in. */
function pointOn(event: PointerEvent): Point {
  const { left = 0, top = 0 } = event.currentTarget.closest('.film-stage')?.getBoundingClientRect() ?? {}
  return { x: event.clientX - left, y: event.clientY - top }
}

/** Where a pointer would be that had pulled the grip a little into the arrow's direction. */
function pulledByKey(grip: Grip, { box, keyStep = { x: 1, y: 1 } }: GestureOptions, arrow: Point, fast: number) {
  if (grip === 'move')
    return { from: box, to: add(box, { x: arrow.x * keyStep.x * fast, y: arrow.y * keyStep.y * fast }) }
  const from = add(box, { x: Math.max(40, box.width / 2), y: 0 })
  const grows = arrow.x - arrow.y
  if (grip === 'rotate') return { from, to: add(box, turn(subtract(from, box), grows * KEY_TURN_DEGREES * fast)) }
  const outward = turn({ x: grip === 'w' ? -1 : 1, y: 0 }, grip === 'w' || grip === 'e' ? box.rotation : 0)
  const step = (grows * KEY_STEP_PX * fast) / 2
  return { from, to: add(from, { x: outward.x * step, y: outward.y * step }) }
}

/** Whoever clicks the picture and then steps through it by arrow keys must not move what he clicked: only Tab leads here. */
function keepArrowsWithTimeline(event: MouseEvent): void {
  event.preventDefault()
  const focused = document.activeElement
  if (focused instanceof HTMLElement && focused !== event.currentTarget) focused.blur()
}

/** Pulls an overlay by pointer or arrow keys. Changes go out once for each drawn picture. */
export function useOverlayGesture(options: GestureOptions) {
  const latest = useLatest(options)
  const gesture = useRef<Gesture | undefined>(undefined)
  const frame = useRef(0)
  const hasKeyDown = useRef(false)

  const apply = () => {
    cancelAnimationFrame(frame.current)
    frame.current = 0
    const { follow, to } = gesture.current ?? {}
    if (to) follow?.(to)
    if (gesture.current) gesture.current.to = undefined
  }
  const end = () => {
    apply()
    if (gesture.current?.hasBegun) latest.current.onEnd()
    gesture.current = undefined
  }
  const endKeys = () => {
    if (hasKeyDown.current) latest.current.onEnd()
    hasKeyDown.current = false
  }
  const leave = useLatest(() => {
    end()
    endKeys()
  })
  useEffect(() => () => leave.current(), [leave])

  const press = (event: PointerEvent, grip: Grip) => {
    if (event.button !== 0) return
    event.stopPropagation()
    event.currentTarget.setPointerCapture(event.pointerId)
    const from = pointOn(event)
    end()
    const follow = latest.current.begin({ grip, from, snaps: true })
    gesture.current = { pointer: event.pointerId, from, follow, hasBegun: false }
  }
  const move = (event: PointerEvent) => {
    const current = gesture.current
    if (current?.pointer !== event.pointerId) return
    const to = pointOn(event)
    if (!current.hasBegun && distance(current.from, to) < START_PX) return
    if (!current.hasBegun) latest.current.onStart()
    current.hasBegun = true
    current.to = to
    frame.current ||= requestAnimationFrame(apply)
  }
  const pull = (event: KeyboardEvent, grip: Grip) => {
    const arrow = ARROWS[event.key]
    if (!arrow) return
    event.preventDefault()
    event.stopPropagation()
    if (!hasKeyDown.current) latest.current.onStart()
    hasKeyDown.current = true
    const { from, to } = pulledByKey(grip, latest.current, arrow, event.shiftKey ? FAST : 1)
    latest.current.begin({ grip, from, snaps: false })(to)
  }
  return (grip: Grip) => ({
    onMouseDown: keepArrowsWithTimeline,
    onPointerDown: (event: PointerEvent) => press(event, grip),
    onPointerMove: move,
    onPointerUp: end,
    onPointerCancel: end,
    onLostPointerCapture: end,
    onKeyDown: (event: KeyboardEvent) => pull(event, grip),
    onKeyUp: endKeys,
    onBlur: endKeys,
  })
}
