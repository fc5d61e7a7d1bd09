import type { MixClip, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { clipEnd, compareClips, sourceLength, speedOf } from '../document/lookup'

/** Pieces of voice that were moved or grew inside a slot don't speak over each other or past its end. Changes the clips. */
export function keepVoicesApart(clips: readonly MixClip[], slot: StoryboardSlot): void {
  const pieces = [...clips].sort(compareClips)
  let cursor = 0
  pieces.forEach((clip, index) => {
    const latestEnd = clipEnd(slot) - (pieces.length - 1 - index)
    const start = Math.max(cursor, Math.min(clip.timelineStart, latestEnd - 1))
    const length = Math.max(1, Math.min(clip.timelineDuration, latestEnd - start))
    if (length !== clip.timelineDuration) clip.sourceDuration = sourceLength(clip, length)
    clip.timelineStart = start
    clip.timelineDuration = length
    cursor = clipEnd(clip)
  })
}

/** How long a piece lasts where it has room for all its words. */
export const spokenLength = (clip: MixClip): number => {
  const remaining = Math.round((clip.sourceTotalDuration - clip.sourceStart) / speedOf(clip))
  return Math.max(1, Math.min(clip.trimmedDuration || clip.placementMaxDuration, remaining))
}

export function speakFor(clip: MixClip, length: number): void {
  const remaining = Math.max(1, clip.sourceTotalDuration - clip.sourceStart)
  clip.timelineDuration = length
  clip.sourceDuration = Math.min(remaining, sourceLength(clip, length))
}

/**
 * Lays the pieces of a slot's voice out anew, each with all its words, in the distances they have. What the slot has no
 * room for is cut, and heard again as soon as there is some. Changes the clips.
 */
export function layVoicePieces(clips: readonly MixClip[], slot: StoryboardSlot): void {
  let shift = 0
  for (const clip of [...clips].sort(compareClips)) {
    const oldEnd = clipEnd(clip)
    clip.timelineStart = Math.max(0, clip.timelineStart + shift)
    speakFor(clip, spokenLength(clip))
    shift = clipEnd(clip) - oldEnd
  }
  keepVoicesApart(clips, slot)
}

/** Voice of other slots that reaches into the clip's time is cut there. Changes the lane's clips. */
export function silenceUnder(lane: MixTrack, clip: MixClip): void {
  for (const other of lane.clips) {
    if (other === clip || clipEnd(other) <= clip.timelineStart || other.timelineStart >= clipEnd(clip)) continue
    const isBefore = other.timelineStart < clip.timelineStart
    const start = isBefore ? other.timelineStart : clipEnd(clip)
    const length = Math.max(1, (isBefore ? clip.timelineStart : clipEnd(other)) - start)
    other.sourceStart += Math.round((start - other.timelineStart) * speedOf(other))
    other.timelineStart = start
    other.timelineDuration = length
    other.sourceDuration = sourceLength(other, length)
  }
}
