// Texts, stickers and voice of a variant: what the timeline has while a segment is seen moves along with the segment.
import type { MixClip } from '../../../common/records/mix-project'
import type { VariantAudioClip, VariantStickerClip, VariantTextClip } from '../../../common/records/variant'
import { defaultStickerStyle } from '../document/clip-defaults'
import { clipEnd, speedOf } from '../document/lookup'
import { ticksToSeconds } from '../document/time'
import type { SlotText } from './slot-texts'

/** In seconds: a stretch of the timeline and where it stands in the variant. */
export interface SegmentWindow {
  projectStart: number
  variantStart: number
  duration: number
}

const SHORTEST_PIECE = 0.01
const LONGEST_FADE = 0.12

/** The part of a clip that falls into the window; nothing when that is too short to notice. */
function pieceOf(clip: MixClip, { projectStart, variantStart, duration }: SegmentWindow) {
  const start = Math.max(0, ticksToSeconds(clip.timelineStart) - projectStart)
  const end = Math.min(duration, ticksToSeconds(clipEnd(clip)) - projectStart)
  if (end - start <= SHORTEST_PIECE) return undefined
  return { timelineStart: variantStart + start, timelineDuration: end - start }
}

/** Ids end with the number of the slot; the pieces of one text in one slot share theirs. */
export function placeTexts(
  texts: readonly SlotText[],
  slotNumber: number,
  window: SegmentWindow,
  placed: VariantTextClip[],
): void {
  for (const { clip, layout } of texts) {
    const piece = pieceOf(clip, window)
    if (!piece) continue
    const { timelineStart, timelineDuration } = piece
    placed.push({ ...layout, id: `${clip.id}-${slotNumber}`, timelineStart, timelineDuration })
  }
}

export const stickerLook = (clip: MixClip): Pick<VariantStickerClip, 'url' | 'previewUrl' | 'style'> => ({
  url: clip.mediaUrl || clip.thumbnailUrl || '',
  ...(clip.thumbnailUrl && { previewUrl: clip.thumbnailUrl }),
  style: clip.stickerStyle ?? defaultStickerStyle(),
})

export function placeStickers(
  clips: readonly MixClip[],
  slotNumber: number,
  window: SegmentWindow,
  placed: VariantStickerClip[],
): void {
  for (const clip of clips) {
    const piece = pieceOf(clip, window)
    if (piece) placed.push({ id: `${clip.id}-${slotNumber}`, ...stickerLook(clip), ...piece })
  }
}

/** Where a voice goes on in the next segment, its next piece begins where this one ends. */
export function placeVoice(clips: readonly MixClip[], window: SegmentWindow, placed: VariantAudioClip[]): void {
  for (const clip of clips) {
    const piece = pieceOf(clip, window)
    if (!piece) continue
    const speed = speedOf(clip)
    const spoken = window.projectStart + piece.timelineStart - window.variantStart - ticksToSeconds(clip.timelineStart)
    const sourceLeft = ticksToSeconds(clip.sourceDuration) - spoken * speed
    const durationSeconds = Math.min(piece.timelineDuration, sourceLeft / speed)
    if (durationSeconds <= SHORTEST_PIECE) continue
    const voice: VariantAudioClip = {
      materialId: clip.assetId,
      url: clip.mediaUrl ?? '',
      startSeconds: piece.timelineStart,
      durationSeconds,
      sourceStart: ticksToSeconds(clip.sourceStart) + spoken * speed,
      speed,
      volume: clip.volume ?? 100,
    }
    const goesOn = ticksToSeconds(clipEnd(clip)) > window.projectStart + window.duration + SHORTEST_PIECE
    if (goesOn) voice.fadeOutSeconds = Math.min(LONGEST_FADE, durationSeconds / 2)
    placed.push(voice)
  }
}
