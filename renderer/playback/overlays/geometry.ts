// Points and boxes on the preview, in pixels of its stage.
import type { ContentRect } from '../../../common/frame-layout'
import { clamp } from '../../../common/numbers'
import type { VideoTransform } from '../../../common/records/mix-project'
import { normalizeRotationDegrees } from '../../../common/video-look'
import { designColumnOf } from '../stage/use-content-rect'

export interface Point {
  x: number
  y: number
}

/** Turned clockwise about its middle. */
export interface Box extends Point {
  width: number
  height: number
  /** In degrees. */
  rotation: number
}

export const HANDLES = ['nw', 'ne', 'sw', 'se', 'w', 'e', 'rotate'] as const
export type Handle = (typeof HANDLES)[number]
/** "move" is the box itself. */
export type Grip = Handle | 'move'

export const subtract = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y })
export const add = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y })
export const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y)

export function turn({ x, y }: Point, degrees: number): Point {
  const angle = (degrees * Math.PI) / 180
  return { x: x * Math.cos(angle) - y * Math.sin(angle), y: x * Math.sin(angle) + y * Math.cos(angle) }
}

export const pointerAngleDegrees = (centre: Point, point: Point): number =>
  (Math.atan2(point.y - centre.y, point.x - centre.x) * 180) / Math.PI

const SNAP_STEP_DEGREES = 15
const SNAP_TOLERANCE_DEGREES = 4

/** Stops at whole steps when it comes near them. */
export function snapRotation(degrees: number): number {
  const step = Math.round(degrees / SNAP_STEP_DEGREES) * SNAP_STEP_DEGREES
  return normalizeRotationDegrees(Math.abs(degrees - step) <= SNAP_TOLERANCE_DEGREES ? step : degrees)
}

/** How a pointer that turned about the middle turns the box. */
export const turnedBy = (centre: Point, from: Point, to: Point): number =>
  pointerAngleDegrees(centre, to) - pointerAngleDegrees(centre, from)

/** The column of the design frame, in which texts and stickers are placed in percent. */
export function designFrame(rect: ContentRect): Box {
  const { width } = designColumnOf(rect)
  return { x: rect.left + rect.width / 2, y: rect.top + rect.height / 2, width, height: rect.height, rotation: 0 }
}

/** The frame as the video of the composite group carries it along. */
export const frameOnVideo = (frame: Box, { x, y, scale, rotation }: VideoTransform): Box => ({
  x: frame.x + (frame.width * x) / 100,
  y: frame.y + (frame.height * y) / 100,
  width: (frame.width * scale) / 100,
  height: (frame.height * scale) / 100,
  rotation,
})

export const pointIn = (frame: Box, xPercent: number, yPercent: number): Point =>
  add(
    frame,
    turn({ x: (frame.width * (xPercent - 50)) / 100, y: (frame.height * (yPercent - 50)) / 100 }, frame.rotation),
  )

/** A movement on the screen in percent of a frame. */
export function percentOf(frame: Box, movement: Point): Point {
  const own = turn(movement, -frame.rotation)
  return { x: (own.x / Math.max(1, frame.width)) * 100, y: (own.y / Math.max(1, frame.height)) * 100 }
}

const SIDES: Record<Handle, Point> = {
  nw: { x: -1, y: -1 },
  ne: { x: 1, y: -1 },
  sw: { x: -1, y: 1 },
  se: { x: 1, y: 1 },
  w: { x: -1, y: 0 },
  e: { x: 1, y: 0 },
  rotate: { x: 0, y: -1 },
}

export const handlePoint = (box: Box, handle: Handle, outside = 0): Point => {
  const { x, y } = SIDES[handle]
  return add(box, turn({ x: x * (box.width / 2 + outside), y: y * (box.height / 2 + outside) }, box.rotation))
}

export const oppositeCorner = (box: Box, handle: Handle): Point => {
  const corner = handlePoint(box, handle)
  return { x: 2 * box.x - corner.x, y: 2 * box.y - corner.y }
}

/** Handles of small boxes stand apart, so that each can be taken and the box between them too. */
const LEAST_SIDE = 40
const EDGE_MARGIN = 10
const KNOB_DISTANCE = 24

export type HandlePlaces = Partial<Record<Handle, Point>>

/** Where the handles are drawn: on the box, but always within reach. */
export function placeHandles(
  box: Box,
  handles: readonly Handle[],
  stage: { width: number; height: number },
): HandlePlaces {
  const roomy = { ...box, width: Math.max(LEAST_SIDE, box.width), height: Math.max(LEAST_SIDE, box.height) }
  const within = ({ x, y }: Point): Point => ({
    x: clamp(x, EDGE_MARGIN, Math.max(EDGE_MARGIN, stage.width - EDGE_MARGIN)),
    y: clamp(y, EDGE_MARGIN, Math.max(EDGE_MARGIN, stage.height - EDGE_MARGIN)),
  })
  const isSeen = (point: Point) => distance(point, within(point)) < 1
  const placeKnob = (): Point => {
    const below = { ...roomy, rotation: roomy.rotation + 180 }
    const places = [
      handlePoint(roomy, 'rotate', KNOB_DISTANCE),
      handlePoint(below, 'rotate', KNOB_DISTANCE),
      handlePoint(roomy, 'rotate', -KNOB_DISTANCE),
    ]
    return places.find(isSeen) ?? add(box, turn({ x: 0, y: -KNOB_DISTANCE }, box.rotation))
  }
  return Object.fromEntries(
    handles.map((handle) => [handle, handle === 'rotate' ? within(placeKnob()) : within(handlePoint(roomy, handle))]),
  )
}
