import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { clipEnd, type Span, sourceLength, storyboardSlotById, storyboardTrackOf } from '../document/lookup'
import { makeClip } from '../document/make-clip'
import { slotLengthLabel } from '../document/time'

export const makeSlot = (id: string, name: string, start: number, length: number): StoryboardSlot =>
  makeClip('edit', start, length, { id, name, secondaryLabel: slotLengthLabel(length) })

/** The first slot of the working copy, made when there is none yet; nothing without a storyboard track. */
export function ensureFirstStoryboardSlot(
  project: MixProject,
  idPrefix: string,
  length: number,
): StoryboardSlot | undefined {
  const track = storyboardTrackOf(project)
  if (!track || track.clips[0]) return track?.clips[0]
  const slot = makeSlot(`${idPrefix}-storyboard`, '分镜 1', 0, length)
  track.clips.push(slot)
  project.duration = Math.max(project.duration, length)
  return slot
}

/** Where a clip lands that is dragged to a start: the index whose clip has the nearest centre, -1 when it is not listed. */
export function nearestSlotIndex(clips: readonly MixClip[], clipId: string, start: number): number {
  const dragged = clips.find((clip) => clip.id === clipId)
  if (!dragged) return -1
  const centre = start + dragged.timelineDuration / 2
  const distances = clips.map((clip) => Math.abs(clip.timelineStart + clip.timelineDuration / 2 - centre))
  return distances.indexOf(Math.min(...distances))
}

/** The part of a clip that lies inside its slot; the whole clip when it has none, nothing when it lies outside. */
export function clipSpanWithinSlot(project: MixProject, clip: MixClip): Span | undefined {
  const slot = storyboardSlotById(project, clip.storyboardClipId)
  const start = slot ? Math.max(clip.timelineStart, slot.timelineStart) : clip.timelineStart
  const end = slot ? Math.min(clipEnd(clip), clipEnd(slot)) : clipEnd(clip)
  return end > start || !slot ? { start, end, duration: end - start } : undefined
}

/** Whether a clip collides with another one of the track, what runs past a slot's end left aside. */
export function overlapsWithinSlot(project: MixProject, track: MixTrack, clip: MixClip): boolean {
  const span = clipSpanWithinSlot(project, clip)
  if (!span) return false
  return track.clips.some((other) => {
    if (other.id === clip.id || other.timelineStart >= span.end || clipEnd(other) <= span.start) return false
    const otherSpan = clipSpanWithinSlot(project, other)
    return !!otherSpan && span.start < otherSpan.end && span.end > otherSpan.start
  })
}

/** The first start at or after the wanted one where a clip of this length overlaps none of the others. */
export function firstFreeStart(clips: readonly MixClip[], start: number, length: number): number {
  const wantedLength = Math.max(1, Math.round(length))
  let free = Math.max(0, Math.round(start))
  for (let blocked = true; blocked; ) {
    blocked = false
    for (const clip of clips) {
      if (free >= clipEnd(clip) || free + wantedLength <= clip.timelineStart) continue
      free = clipEnd(clip)
      blocked = true
    }
  }
  return free
}

/** The clip held inside its slot, as a new record; the clip itself when it is bound to none, nothing when its slot is gone. */
export function clampClipToSlot(project: MixProject, clip: MixClip): MixClip | undefined {
  const isBound = clip.kind === 'video' || clip.kind === 'voice' || clip.kind === 'text'
  if (!clip.storyboardClipId || !isBound) return clip
  const slot = storyboardSlotById(project, clip.storyboardClipId)
  if (!slot) return undefined
  const slotEnd = clipEnd(slot)
  let length = clip.timelineDuration
  if (clip.kind !== 'voice') length = Math.min(length, slot.timelineDuration)
  if (clip.kind === 'video') length = Math.min(length, clip.placementMaxDuration)
  const timelineStart = Math.max(0, Math.min(Math.max(clip.timelineStart, slot.timelineStart), slotEnd - length))
  const sourceDuration = clip.kind === 'text' ? length : sourceLength(clip, length)
  return { ...clip, timelineStart, timelineDuration: length, sourceDuration }
}
