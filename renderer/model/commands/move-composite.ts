// Clips of the composite group are moved and trimmed on their own lane.
import { clamp } from '../../../common/numbers'
import type { MixClip } from '../../../common/records/mix-project'
import { coverClips } from '../document/edit'
import { clipEnd, clipsOverlapOnTrack, speedOf } from '../document/lookup'
import { MIN_CLIP_TICKS } from '../document/time'
import { isCompositeVideoTrack } from '../document/track-rules'
import type { ClipTiming, Move } from './move'

/** Leaves the clip as it is when it can't go there. */
export function updateCompositeLaneClip({ draft, source, target, clip, patch }: Move): void {
  const { timelineStart, timelineDuration, sourceStart } = patch
  if (source !== target || target.locked || (timelineStart === undefined && timelineDuration === undefined)) return
  if ((timelineDuration ?? clip.timelineDuration) <= 0) return
  const isMove = timelineDuration === undefined && sourceStart === undefined
  const retimed = isMove
    ? { ...clip, timelineStart: Math.max(0, timelineStart ?? clip.timelineStart) }
    : isCompositeVideoTrack(target)
      ? trimVideo(clip, patch)
      : trimOverlay(clip, patch)
  if (!retimed || clipsOverlapOnTrack(target, clip.id, retimed.timelineStart, retimed.timelineDuration)) return
  Object.assign(clip, retimed)
  coverClips(draft, [clip])
}

/** Trimmed at its head, a video keeps its end. */
function trimVideo(clip: MixClip, patch: ClipTiming): MixClip | undefined {
  const speed = speedOf(clip)
  const latestSource = Math.max(0, clip.sourceTotalDuration - MIN_CLIP_TICKS)
  const isHeadTrim = patch.timelineStart !== undefined
  const head = Math.max(0, patch.timelineStart ?? clip.timelineStart)
  const headSource = patch.sourceStart ?? clip.sourceStart + Math.round((head - clip.timelineStart) * speed)
  const sourceStart = isHeadTrim ? clamp(headSource, 0, latestSource) : clip.sourceStart
  const remaining = Math.max(0, clip.sourceTotalDuration - sourceStart)
  const longest = Math.max(MIN_CLIP_TICKS, Math.round(remaining / speed))

  let wanted = patch.timelineDuration ?? clip.timelineDuration
  if (isHeadTrim) {
    // At the start of the timeline there is no room to the left: what else appears of the source makes the clip longer.
    const shownByStart = Math.max(0, clip.timelineStart - head) * speed
    const extra = Math.max(0, clip.sourceStart - sourceStart - shownByStart)
    wanted = Math.max(MIN_CLIP_TICKS, clipEnd(clip) - head + Math.round(extra / speed))
  }
  const timelineDuration = Math.min(wanted, longest)
  if (timelineDuration < MIN_CLIP_TICKS) return undefined
  return {
    ...clip,
    timelineStart: isHeadTrim ? Math.max(0, clipEnd(clip) - timelineDuration) : clip.timelineStart,
    timelineDuration,
    sourceStart,
    sourceDuration: Math.min(remaining, Math.max(1, Math.round(timelineDuration * speed))),
    trimmedDuration: timelineDuration,
    placementMaxDuration: Math.max(clip.placementMaxDuration, timelineDuration),
  }
}

/** A text or sticker timed by hand no longer follows the group's video. */
function trimOverlay(clip: MixClip, patch: ClipTiming): MixClip {
  const length = Math.max(MIN_CLIP_TICKS, patch.timelineDuration ?? clip.timelineDuration)
  return {
    ...clip,
    timelineStart: Math.max(0, patch.timelineStart ?? clip.timelineStart),
    timelineDuration: length,
    sourceDuration: length,
    sourceTotalDuration: Math.max(clip.sourceTotalDuration, length),
    placementMaxDuration: Math.max(clip.placementMaxDuration, length),
    compositeSynced: false,
  }
}
