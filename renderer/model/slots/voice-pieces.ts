import type { MixClip, StoryboardSlot } from '../../../common/records/mix-project'
import { clipEnd, compareClips } from '../document/lookup'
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
