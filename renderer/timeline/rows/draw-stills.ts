// Frames of videos side by side, drawn into any canvas. They keep their shape at every zoom and height.
import type { MixClip } from '../../../common/records/mix-project'
import { speedOf } from '../../model/document/lookup'
import { ticksToSeconds } from '../../model/document/time'
import { FRAME_STRIP_MIN_THUMB_PX } from '../../model/document/timeline-layout'
import { loadedPicture, type Still, stillsOf } from './pictures'

const PORTRAIT = 9 / 16
/** Frames in the size in which they are shown; there are many of them, and the same ones are drawn again and again. */
const MAX_TILES = 3000
const tiles = new Map<string, HTMLCanvasElement>()

/** Fills the tile with the middle of the frame. */
function tileOf({ url, cell }: Still, width: number, height: number, ratio: number): HTMLCanvasElement | undefined {
  const key = `${url} ${cell?.x} ${cell?.y} ${width} ${height} ${ratio}`
  const known = tiles.get(key)
  if (known) return known
  const picture = loadedPicture(url)
  const context = picture && document.createElement('canvas').getContext('2d')
  if (!picture || !context) return undefined
  const { canvas } = context
  canvas.width = Math.round(width * ratio)
  canvas.height = Math.round(height * ratio)
  const source = cell ?? { x: 0, y: 0, width: picture.naturalWidth, height: picture.naturalHeight }
  const scale = Math.max(width / source.width, height / source.height)
  const [cutWidth, cutHeight] = [width / scale, height / scale]
  const left = source.x + (source.width - cutWidth) / 2
  const top = source.y + (source.height - cutHeight) / 2
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, left, top, cutWidth, cutHeight, 0, 0, canvas.width, canvas.height)
  if (tiles.size >= MAX_TILES) tiles.clear()
  tiles.set(key, canvas)
  return canvas
}

export interface StillStrip {
  clip: MixClip
  /** The part of the clip that is drawn, in pixels from its start. */
  from: number
  to: number
  height: number
  pixelsPerSecond: number
}

/** Draws a strip whose clip begins at the place, and answers the pictures that are still to come. */
export function drawStills(
  context: CanvasRenderingContext2D,
  { clip, from, to, height, pixelsPerSecond }: StillStrip,
  left: number,
  top: number,
): string[] {
  const stillAt = stillsOf(clip)
  if (!stillAt) return []
  const width = Math.max(FRAME_STRIP_MIN_THUMB_PX, Math.round(height * PORTRAIT))
  const missing: string[] = []
  for (let x = Math.floor(from / width) * width; x < to; x += width) {
    const still = stillAt(ticksToSeconds(clip.sourceStart) + (x / pixelsPerSecond) * speedOf(clip))
    const tile = still && tileOf(still, width, height, devicePixelRatio)
    if (tile) context.drawImage(tile, left + x, top, width, height)
    else if (still) missing.push(still.url)
  }
  return missing
}
