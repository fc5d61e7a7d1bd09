import type { MixClip, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { clipEnd, compareClips, speedOf } from '../document/lookup'
import { sourceLength } from './packing'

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
