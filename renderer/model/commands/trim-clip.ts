import { clamp } from '../../../common/numbers'
import type { MixClip } from '../../../common/records/mix-project'
import { setPlacementLimit } from '../document/edit'
import { speedOf } from '../document/lookup'
import type { ClipTiming, Move } from './move'

/** Length and source window of a clip that plays media: no longer than the rest of the source lasts at its speed. */
function trimMedia(clip: MixClip, { sourceStart = clip.sourceStart, timelineDuration }: ClipTiming): void {
  const speed = speedOf(clip)
  clip.sourceStart = clamp(sourceStart, 0, Math.max(0, clip.sourceTotalDuration - 1))
  const remaining = Math.max(1, clip.sourceTotalDuration - clip.sourceStart)
  const longest = Math.max(1, Math.round(remaining / speed))
  clip.timelineDuration = clamp(timelineDuration ?? clip.timelineDuration, 1, longest)
  clip.sourceDuration = clamp(Math.round(clip.timelineDuration * speed), 1, remaining)
}

/** Texts, stickers and slots are as long as they show. */
function trimStill(clip: MixClip, { timelineDuration = clip.timelineDuration }: ClipTiming): void {
  const length = Math.max(1, timelineDuration)
  clip.sourceStart = 0
  clip.timelineDuration = length
  clip.sourceDuration = length
  clip.sourceTotalDuration = length
  setPlacementLimit(clip, length)
}

/** Music can't start before its first sound. */
function holdMusicStart(clip: MixClip, before: Readonly<MixClip>): void {
  const earliest = Math.max(0, before.timelineStart - Math.round(before.sourceStart / speedOf(before)))
  const missing = earliest - clip.timelineStart
  if (missing <= 0) return
  clip.timelineStart = earliest
  clip.timelineDuration = Math.max(1, clip.timelineDuration - missing)
}

export function trimClip({ source, clip, before, patch }: Move): void {
  clip.timelineStart = Math.max(0, patch.timelineStart ?? clip.timelineStart)
  if (clip.kind !== 'video' && clip.kind !== 'voice' && clip.kind !== 'audio') {
    trimStill(clip, patch)
    return
  }
  const isHeadTrim = patch.sourceStart !== undefined && patch.timelineStart !== undefined
  if (clip.kind === 'audio' && isHeadTrim) {
    clip.timelineDuration = patch.timelineDuration ?? clip.timelineDuration
    holdMusicStart(clip, before)
    trimMedia(clip, { sourceStart: patch.sourceStart })
  } else trimMedia(clip, patch)
  if (source.kind === 'edit') setPlacementLimit(clip, clip.timelineDuration)
}
