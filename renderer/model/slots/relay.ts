// Slots lie end to end; when one moves or changes its length, the clips of every slot behind it go along.
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { clipEnd, compareClips, speedOf } from '../document/lookup'
import { SLOT_EDGE_TOLERANCE_TICKS, slotLengthLabel } from '../document/time'
import { isVoiceLane } from '../document/track-rules'
import { followSources } from '../edit-track/source-starts'
import { relayDefaultVoiceGroup } from '../tracks/voice-groups'
import { packFlexibleCandidates } from './packing'
import { nearestSlotIndex } from './placement'
import { layVoicePieces } from './voice-pieces'

interface LaneContent {
  track: MixTrack
  clips: MixClip[]
}

/** The clips of every slot by track, found in one walk: a relay visits each clip once, however many slots there are. */
function slotContents(project: MixProject): Map<string, LaneContent[]> {
  const contents = new Map<string, LaneContent[]>()
  for (const track of project.tracks) {
    for (const clip of track.clips) {
      if (!clip.storyboardClipId) continue
      const lanes = contents.get(clip.storyboardClipId) ?? []
      if (lanes.length === 0) contents.set(clip.storyboardClipId, lanes)
      const lane = lanes.at(-1)
      if (lane?.track === track) lane.clips.push(clip)
      else lanes.push({ track, clips: [clip] })
    }
  }
  return contents
}

/** Voice that reached the old slot end reaches for the new one, as far as its source goes; what does not fit is cut. */
function fitVoiceToSlot(clips: readonly MixClip[], before: StoryboardSlot, after: StoryboardSlot): void {
  const pieces = clips.filter((clip) => clip.kind === 'voice')
  if (pieces.length > 1) layVoicePieces(pieces, after)
  const [clip] = pieces
  if (!clip || pieces.length > 1) return
  const shift = after.timelineStart - before.timelineStart
  const reachedEnd = clipEnd(clip) - shift >= clipEnd(before) - SLOT_EDGE_TOLERANCE_TICKS
  clip.timelineStart = Math.max(0, Math.min(clip.timelineStart, clipEnd(after) - 1))
  const room = Math.max(1, clipEnd(after) - clip.timelineStart)
  if (!reachedEnd && clip.timelineDuration <= room) return
  const speed = speedOf(clip)
  const playable = Math.round((Math.max(0, clip.sourceTotalDuration - clip.sourceStart) || clip.sourceDuration) / speed)
  clip.timelineDuration = reachedEnd ? Math.max(1, Math.min(playable, room)) : room
  clip.sourceDuration = Math.max(1, Math.round(clip.timelineDuration * speed))
  if (reachedEnd) clip.placementMaxDuration = Math.max(clip.placementMaxDuration, clip.timelineDuration)
}

/** For clips of a slot on tracks that follow no rule of their own: they share the new slot by their old lengths. */
function spreadOverSlot(clips: readonly MixClip[], slot: StoryboardSlot): void {
  const ordered = clips.filter(isSlotMedia).sort(compareClips)
  const weights = ordered.map((clip) => Math.max(1, clip.timelineDuration))
  const total = weights.reduce((sum, weight) => sum + weight, 0)
  let cursor = slot.timelineStart
  ordered.forEach((clip, index) => {
    const share = Math.round((slot.timelineDuration * (weights[index] ?? 1)) / total)
    const isLast = index === ordered.length - 1
    clip.timelineDuration =
      ordered.length === 1
        ? Math.min(slot.timelineDuration, Math.max(1, clip.placementMaxDuration))
        : Math.max(1, isLast ? clipEnd(slot) - cursor : share)
    clip.timelineStart = cursor
    clip.sourceDuration = clip.timelineDuration
    cursor = clipEnd(clip)
  })
}

const isSlotMedia = (clip: MixClip): boolean => clip.kind === 'video' || clip.kind === 'voice' || clip.kind === 'text'

function moveSlotContent(lanes: readonly LaneContent[], before: StoryboardSlot, after: StoryboardSlot): void {
  const shift = after.timelineStart - before.timelineStart
  const move = (clip: MixClip) => {
    clip.timelineStart = Math.max(0, clip.timelineStart + shift)
  }
  for (const { track, clips } of lanes) {
    if (track.kind === 'video') {
      clips.forEach(move)
      packFlexibleCandidates(after, clips)
    } else if (track.kind === 'edit') {
      for (const clip of clips.filter(isSlotMedia)) {
        move(clip)
        if (clip.editSourceTimelineStart !== undefined) clip.editSourceTimelineStart += shift
      }
    } else if (track.kind === 'text' || track.kind === 'voice') {
      clips.forEach(move)
      if (isVoiceLane(track)) fitVoiceToSlot(clips, before, after)
    } else spreadOverSlot(clips, after)
  }
}

/**
 * Lays the slots of the working copy end to end from 0 in list order and takes their clips along. `before` holds the
 * slots as they were when their clips were last in step; a slot missing there counts as unchanged.
 */
export function relayStoryboardClips(
  project: MixProject,
  storyboard: MixTrack,
  before: ReadonlyMap<string, StoryboardSlot> = new Map(),
): void {
  const contents = slotContents(project)
  let cursor = 0
  for (const slot of storyboard.clips) {
    const old = before.get(slot.id) ?? { ...slot }
    slot.timelineStart = cursor
    slot.secondaryLabel = slotLengthLabel(slot.timelineDuration)
    slot.sourceDuration = slot.timelineDuration
    slot.sourceTotalDuration = slot.timelineDuration
    slot.placementMaxDuration = slot.timelineDuration
    cursor = clipEnd(slot)
    moveSlotContent(contents.get(slot.id) ?? [], old, slot)
  }
  relayDefaultVoiceGroup(project)
  followSources(project)
  project.duration = Math.max(project.duration, cursor)
}

/** What `relayStoryboardClips` takes as `before`: make it before changing a slot. */
export const copySlots = (storyboard: MixTrack): Map<string, StoryboardSlot> =>
  new Map(storyboard.clips.map((slot) => [slot.id, { ...slot }]))

function reorderedSlots(slots: readonly StoryboardSlot[], slotId: string, start: number): StoryboardSlot[] | undefined {
  const from = slots.findIndex((slot) => slot.id === slotId)
  const to = nearestSlotIndex(slots, slotId, start)
  const slot = slots[from]
  if (!slot || from === to) return undefined
  const order = slots.filter((other) => other !== slot)
  order.splice(to, 0, slot)
  return order
}

/** Moves a slot of the working copy to the place nearest to a start, its clips with it. */
export function moveStoryboardSlotInPlace(
  project: MixProject,
  storyboard: MixTrack,
  slotId: string,
  start: number,
): MixProject {
  const order = reorderedSlots(storyboard.clips, slotId, start)
  if (!order) return project
  const before = copySlots(storyboard)
  storyboard.clips = order
  relayStoryboardClips(project, storyboard, before)
  return project
}

/** The storyboard while a slot is dragged: only the slots move, their clips follow with the drop. */
export function moveStoryboardSlot(
  project: MixProject,
  storyboardTrackId: string,
  slotId: string,
  start: number,
): MixProject {
  const storyboard = project.tracks.find((track) => track.id === storyboardTrackId && track.kind === 'storyboard')
  if (!storyboard?.clips.some((slot) => slot.id === slotId)) return project
  let cursor = 0
  const clips = (reorderedSlots(storyboard.clips, slotId, start) ?? storyboard.clips).map((slot) => {
    const moved = { ...slot, timelineStart: cursor }
    cursor = clipEnd(moved)
    return moved
  })
  return { ...project, tracks: project.tracks.map((track) => (track === storyboard ? { ...track, clips } : track)) }
}
