import { useLayoutEffect, useRef } from 'react'
import { ticksToPixels } from '../../model/document/time'
import { type RowPlace, type SlotEnds, shownEnd } from '../gestures/layout'
import type { DrawnPart } from '../state/viewport'
import { clipWidth, hasPicture } from './clip-box'
import { drawStills } from './draw-stills'
import { drawAsLoaded } from './pictures'

const RADIUS = 4
const IDLE_OPACITY = 0.62
const OFF_OPACITY = 0.42
const HIDDEN_OPACITY = 0.3

interface FramesCanvasProps {
  rows: readonly RowPlace[]
  part: DrawnPart
  slotEnds: SlotEnds
  pixelsPerSecond: number
  /** For each row the slots for which something else is on show, one a line, with form feeds between the rows. */
  idle: string
  /** Narrower clips are drawn as mere shapes. */
  minWidth: number
}

/**
 * The frames of all videos lie on one canvas below the rows. With one for each clip, the browser would have to put
 * hundreds of layers together for every picture.
 */
export function FramesCanvas({ rows, part, slotEnds, pixelsPerSecond, idle, minWidth }: FramesCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const { left, right, bottom } = part
  const top = Math.max(0, part.top)
  useLayoutEffect(() => {
    const element = canvas.current
    const context = element?.getContext('2d')
    if (!element || !context) return
    element.width = Math.ceil((right - left) * devicePixelRatio)
    element.height = Math.ceil((bottom - top) * devicePixelRatio)
    context.scale(devicePixelRatio, devicePixelRatio)
    context.translate(-left, -top)
    const idleRows = idle.split('\f').map((slots) => new Set(slots.split('\n')))

    /** Answers the pictures that are still to come. */
    const drawRow = ({ track, top: rowTop, height }: RowPlace, idleSlots: ReadonlySet<string> | undefined): string[] =>
      track.clips.filter(hasPicture).flatMap((clip) => {
        const start = ticksToPixels(clip.timelineStart, pixelsPerSecond)
        const width = clipWidth(clip.timelineStart, shownEnd(track, clip, slotEnds), pixelsPerSecond)
        if (width < minWidth || start > right || start + width < left) return []
        const [from, to] = [Math.max(0, left - start), Math.min(width, right - start)]
        const isOff = clip.disabled || !track.visible
        const isIdle = !!idleSlots?.has(clip.storyboardClipId ?? 'none')
        context.save()
        context.beginPath()
        context.roundRect(start, rowTop + 1, width, height - 3, RADIUS)
        context.clip()
        context.globalAlpha = !track.visible ? HIDDEN_OPACITY : clip.disabled ? OFF_OPACITY : isIdle ? IDLE_OPACITY : 1
        context.fillStyle = clip.color
        context.fill()
        const missing = drawStills(context, { clip, from, to, height: height - 3, pixelsPerSecond }, start, rowTop + 1)
        if (isOff) takeColourOut(context)
        context.restore()
        return missing
      })
    return drawAsLoaded(() => {
      context.clearRect(left, top, right - left, bottom - top)
      return rows.flatMap((row, index) => (row.folded ? [] : drawRow(row, idleRows[index])))
    })
  }, [rows, left, right, top, bottom, slotEnds, pixelsPerSecond, idle, minWidth])
  return (
    <canvas
      ref={canvas}
      className="timeline-area__frames"
      style={{ left, top, width: right - left, height: bottom - top }}
    />
  )
}

/** Within the present path. */
function takeColourOut(context: CanvasRenderingContext2D): void {
  context.globalAlpha = 0.8
  context.globalCompositeOperation = 'saturation'
  context.fillStyle = 'gray'
  context.fill()
}
