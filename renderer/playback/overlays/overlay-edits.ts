// What pulling at a text, a sticker or a video changes. Each edit begins at a press and follows the pointer from there.
import { clamp, finiteOr } from '../../../common/numbers'
import type { StickerStyle, VideoTransform } from '../../../common/records/mix-project'
import { resolveTextStyle } from '../../../common/text/style'
import { clampTransformField, normalizeRotationDegrees } from '../../../common/video-look'
import type { AnyTextStyle } from '../../model/text/text-css'
import type { OverlayCallbacks } from '../preview-panel/panel-props'
import { clampPosition } from '../stage/film-stickers'
import {
  add,
  type Box,
  distance,
  type Grip,
  oppositeCorner,
  type Point,
  percentOf,
  snapRotation,
  subtract,
  turn,
  turnedBy,
} from './geometry'
import { boxFactors, resizeTextBoxWidth, scaleTextBoxUniform, textScalePercent } from './text-box-scaling'

export interface Press {
  grip: Grip
  from: Point
  /** Turning stops at whole steps. */
  snaps: boolean
}

/** Carries out one edit up to the pointer's place. */
export type Follow = (to: Point) => void

export interface Overlay {
  /** On the stage. */
  box: Box
  /** In whose percent its position is given. */
  frame: Box
}

const LEAST_DISTANCE = 8

const rotationAfter = (rotation: number, { x, y }: Point, { from, snaps }: Press, to: Point): number => {
  const turned = rotation + turnedBy({ x, y }, from, to)
  return snaps ? snapRotation(turned) : normalizeRotationDegrees(turned)
}

/** Within the film, which shows no middle of a text or sticker beyond its edges. */
function positionAfter(style: { positionX?: number; positionY?: number }, moved: Point) {
  return {
    positionX: clampPosition(clampPosition(style.positionX) + moved.x),
    positionY: clampPosition(clampPosition(style.positionY) + moved.y),
  }
}

const NARROWEST_STICKER = 3
const WIDEST_STICKER = 200

export function editSticker(
  { box, frame }: Overlay,
  style: Partial<StickerStyle>,
  press: Press,
  change: (patch: Partial<StickerStyle>) => void,
): Follow {
  const { grip, from } = press
  if (grip === 'move') return (to) => change(positionAfter(style, percentOf(frame, subtract(to, from))))
  if (grip === 'rotate') return (to) => change({ rotation: rotationAfter(finiteOr(style.rotation, 0), box, press, to) })
  // A turned one grows about its middle.
  const anchor = Math.abs(box.rotation) > 0.5 ? box : oppositeCorner(box, grip)
  const reach = Math.max(LEAST_DISTANCE, distance(anchor, from))
  const width = finiteOr(style.widthPercent, 30)
  return (to) => {
    const widthPercent = clamp((width * distance(anchor, to)) / reach, NARROWEST_STICKER, WIDEST_STICKER)
    const grown = widthPercent / width - 1
    const moved = { x: (box.x - anchor.x) * grown, y: (box.y - anchor.y) * grown }
    change({ widthPercent, ...positionAfter(style, percentOf(frame, moved)) })
  }
}

type TextCallbacks = Pick<
  OverlayCallbacks,
  'onTimelineTextPositionChange' | 'onTimelineTextBoxChange' | 'onTimelineTextRotationChange'
>

export interface EditedText {
  id: string
  text: string
  style: AnyTextStyle
}

export function editText(
  { box, frame }: Overlay,
  { id, text, style }: EditedText,
  press: Press,
  callbacks: TextCallbacks,
): Follow {
  const { grip, from } = press
  if (grip === 'move')
    return (to) => {
      const { positionX, positionY } = positionAfter(resolveTextStyle(style), percentOf(frame, subtract(to, from)))
      callbacks.onTimelineTextPositionChange?.(id, positionX, positionY)
    }
  if (grip === 'rotate')
    return (to) =>
      callbacks.onTimelineTextRotationChange?.(id, rotationAfter(finiteOr(style.rotation, 0), box, press, to))

  const start = {
    width: (box.width / frame.width) * 100,
    height: (box.height / frame.height) * 100,
    scale: textScalePercent(style),
  }
  const change = (size: typeof start) => {
    const { boxScaleX, boxScaleY, fontSize, scale } = boxFactors(text, style, size)
    callbacks.onTimelineTextBoxChange?.(id, boxScaleX, boxScaleY, fontSize, scale)
  }
  if (grip === 'w' || grip === 'e') {
    const side = grip === 'e' ? 1 : -1
    return (to) => {
      const pulled = turn(subtract(to, from), -box.rotation).x * side
      // The middle stays, so both edges move.
      change(resizeTextBoxWidth(text, style, start, start.width + (2 * pulled * 100) / frame.width))
    }
  }
  const reach = Math.max(LEAST_DISTANCE, distance(box, from))
  const arm = subtract(from, box)
  return (to) => {
    const pulled = subtract(to, box)
    change(scaleTextBoxUniform(style, start, (pulled.x * arm.x + pulled.y * arm.y) / reach ** 2))
  }
}

export function editVideo(
  { box, frame }: Overlay,
  start: VideoTransform,
  press: Press,
  change: (patch: Partial<VideoTransform>) => void,
): Follow {
  const { grip, from } = press
  if (grip === 'move')
    return (to) => {
      const place = add(start, percentOf(frame, subtract(to, from)))
      change({ x: clampTransformField('x', place.x), y: clampTransformField('y', place.y) })
    }
  if (grip === 'rotate')
    return (to) => change({ rotation: clampTransformField('rotation', rotationAfter(start.rotation, box, press, to)) })
  const reach = Math.max(LEAST_DISTANCE, distance(box, from))
  return (to) => change({ scale: clampTransformField('scale', (start.scale * distance(box, to)) / reach) })
}
