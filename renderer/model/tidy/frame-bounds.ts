import { clamp } from '../../../common/numbers'
import type { MixClip, MixProject, StickerStyle, TextStyle } from '../../../common/records/mix-project'
import type { BoxSize } from '../../../common/text/box'
import { DESIGN_HEIGHT, DESIGN_WIDTH } from '../../../common/text/measures'
import { resolveTextStyle } from '../../../common/text/style'
import { defaultStickerStyle } from '../document/clip-defaults'
import { editCopiesOf } from '../edit-track/follow-clip'
import { textBoxSize } from '../text/text-box'
import { lockedTracks } from './locks'

type Position = Pick<TextStyle & StickerStyle, 'positionX' | 'positionY'>

/** How far a turned box reaches to each side of its centre. */
function reachOf({ width, height }: BoxSize, degrees: number): BoxSize {
  const angle = (degrees * Math.PI) / 180
  const [sin, cos] = [Math.abs(Math.sin(angle)), Math.abs(Math.cos(angle))]
  const [w, h] = [(width * DESIGN_WIDTH) / 200, (height * DESIGN_HEIGHT) / 200]
  return { width: ((w * cos + h * sin) / DESIGN_WIDTH) * 100, height: ((w * sin + h * cos) / DESIGN_HEIGHT) * 100 }
}

/** A centre from which the box shows completely; in the middle when it is larger than the frame. */
const clampCentre = (centre: number, reach: number): number => (reach >= 50 ? 50 : clamp(centre, reach, 100 - reach))

const TOLERANCE = 0.01

/** Nothing when the box already shows completely. */
function moveInside(position: Position, size: BoxSize, rotation: number): Position | undefined {
  const reach = reachOf(size, rotation)
  const positionX = clampCentre(position.positionX, reach.width)
  const positionY = clampCentre(position.positionY, reach.height)
  const isInside =
    Math.abs(positionX - position.positionX) < TOLERANCE && Math.abs(positionY - position.positionY) < TOLERANCE
  return isInside ? undefined : { positionX, positionY }
}

/** Only its width is known: pictures are taken as square. */
const stickerBox = ({ widthPercent }: StickerStyle): BoxSize => ({
  width: widthPercent,
  height: (widthPercent * DESIGN_WIDTH) / DESIGN_HEIGHT,
})

/** The clip's style with the place where it shows completely; nothing when it does already. */
function styleInside(clip: MixClip): Pick<MixClip, 'textStyle' | 'stickerStyle'> | undefined {
  if (clip.kind === 'sticker') {
    const style = { ...defaultStickerStyle(), ...clip.stickerStyle }
    const position = moveInside(style, stickerBox(style), style.rotation)
    return position && { stickerStyle: { ...style, ...position } }
  }
  const style = resolveTextStyle(clip.textStyle)
  if (clip.kind !== 'text' || !clip.textStyle || style.hidden) return undefined
  const position = moveInside(style, textBoxSize(clip.name, style), style.rotation)
  return position && { textStyle: { ...clip.textStyle, ...position } }
}

/** Moves texts and stickers that reach out of the frame. Changes the working copy and answers how many moved. */
export function clampTextsIntoFrame(draft: MixProject): number {
  const locked = lockedTracks(draft)
  let moved = 0
  for (const track of draft.tracks) {
    if ((track.kind !== 'text' && track.kind !== 'sticker') || locked.has(track)) continue
    for (const clip of track.clips) {
      const style = styleInside(clip)
      if (!style) continue
      for (const target of [clip, ...editCopiesOf(draft, clip.id)]) Object.assign(target, style)
      moved++
    }
  }
  return moved
}
