// Voice starts with its slot, and slots are as long as what is said in them.
import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { groupBy } from '../document/group-by'
import { clipEnd, editTrackOf, slotsOf, speedOf, storyboardSlotById, storyboardTrackOf } from '../document/lookup'
import { secondsToTicks } from '../document/time'
import { isSubtitleLane, isVoiceLane, voiceSlotKey } from '../document/track-rules'
import { copySlots, relayStoryboardClips } from '../slots/relay'
import { lockedTracks } from './locks'

export const ARRANGE_TOLERANCE_TICKS = secondsToTicks(0.05)

interface VoiceSlotGroup {
  slotStart: number
  voices: MixClip[]
  subtitles: MixClip[]
}

/** What one voice group says in one slot. */
function voiceSlotGroups(draft: MixProject): VoiceSlotGroup[] {
  const locked = lockedTracks(draft)
  const lanes = draft.tracks.filter((track) => (isVoiceLane(track) || isSubtitleLane(track)) && !locked.has(track))
  const clips = lanes.flatMap((track) =>
    track.clips.map((clip) => ({ clip, key: voiceSlotKey(track.voiceGroupId, clip.storyboardClipId) })),
  )
  const groups = groupBy(
    clips.filter(({ key }) => key),
    ({ key }) => key,
  )
  const slotStarts = new Map(slotsOf(draft).map((slot) => [slot.id, slot.timelineStart]))
  return [...groups.values()].map((members) => {
    const content = members.map(({ clip }) => clip)
    const [first] = content
    return {
      slotStart: slotStarts.get(first?.storyboardClipId ?? '') ?? first?.timelineStart ?? 0,
      voices: content.filter((clip) => clip.kind === 'voice'),
      subtitles: content.filter((clip) => clip.kind === 'text'),
    }
  })
}

/** Copies on the edit track move along. */
function shiftClipWithMirrors(draft: MixProject, clip: MixClip, delta: number): void {
  const copies = editTrackOf(draft)?.clips.filter((copy) => copy.editSourceClipId === clip.id) ?? []
  for (const moved of [clip, ...copies]) {
    moved.timelineStart = Math.max(0, moved.timelineStart + delta)
    if (moved.editSourceTimelineStart !== undefined) {
      moved.editSourceTimelineStart = Math.max(0, moved.editSourceTimelineStart + delta)
    }
  }
}

const earliest = (clips: readonly MixClip[]): number => Math.min(...clips.map((clip) => clip.timelineStart))

/** Changes the working copy and answers how many voices started late. */
export function alignVoiceToSlotStarts(draft: MixProject): number {
  let moved = 0
  for (const { slotStart, voices, subtitles } of voiceSlotGroups(draft)) {
    const delay = voices.length > 0 ? earliest(voices) - slotStart : 0
    if (delay <= 0) continue
    const subtitleDelay = subtitles.length > 0 ? Math.min(delay, earliest(subtitles) - slotStart) : 0
    for (const clip of voices) shiftClipWithMirrors(draft, clip, -delay)
    for (const clip of subtitles) shiftClipWithMirrors(draft, clip, -subtitleDelay)
    moved++
  }
  return moved
}

/** Where voice ends when all of its source is heard; one that is still to be made has none. */
function spokenEnd(clip: MixClip): number {
  if (!clip.mediaUrl) return clipEnd(clip)
  const remaining = Math.max(0, clip.sourceTotalDuration - clip.sourceStart)
  return clip.timelineStart + Math.max(clip.timelineDuration, Math.round(remaining / speedOf(clip)))
}

function neededEnds(draft: MixProject): Map<string, number> {
  const ends = new Map<string, number>()
  for (const track of draft.tracks) {
    if (!isVoiceLane(track) && !isSubtitleLane(track)) continue
    for (const clip of track.clips) {
      const end = clip.kind === 'voice' ? spokenEnd(clip) : clipEnd(clip)
      if (clip.storyboardClipId) ends.set(clip.storyboardClipId, Math.max(ends.get(clip.storyboardClipId) ?? 0, end))
    }
  }
  return ends
}

/** Changes the working copy and answers how many slots got the length of their voice. */
export function alignSlotsToVoice(draft: MixProject): number {
  const storyboard = storyboardTrackOf(draft)
  if (!storyboard || storyboard.locked) return 0
  const before = copySlots(storyboard)
  let changed = 0
  let isShortened = false
  for (const [slotId, neededEnd] of neededEnds(draft)) {
    const slot = storyboardSlotById(draft, slotId)
    const length = neededEnd - (slot?.timelineStart ?? 0)
    if (!slot || neededEnd <= 0) continue
    const isShort = neededEnd > clipEnd(slot) + 1
    const isLong = clipEnd(slot) - neededEnd > ARRANGE_TOLERANCE_TICKS && length > ARRANGE_TOLERANCE_TICKS
    if (!isShort && !isLong) continue
    slot.timelineDuration = Math.max(1, length)
    isShortened ||= isLong
    changed++
  }
  if (changed === 0) return 0
  const durationBefore = draft.duration
  relayStoryboardClips(draft, storyboard, before)
  const contentEnd = Math.max(1, ...draft.tracks.flatMap((track) => track.clips.map(clipEnd)))
  draft.duration = isShortened ? contentEnd : Math.max(durationBefore, contentEnd)
  return changed
}
