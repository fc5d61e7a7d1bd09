// Changing the speed of candidates so that they fill their slots.
import { clamp } from '../../../common/numbers'
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { groupBy } from '../document/group-by'
import { clipEnd, slotsOf, speedOf } from '../document/lookup'
import { noteSourceStarts } from '../slots/edit-sources'
import { dropStaleEditMirrors } from '../slots/mirrors'
import { compareCandidates, slotCandidates } from '../slots/packing'
import { MIN_FIT_SPEED } from '../units/time'
import { editAnew, setPlacementLimit } from './edit'
import { resyncEditCopies } from './edit-copies'

export interface SpeedFitCounts {
  /** Clips that already fitted. */
  equal: number
  /** Clips that were re-timed. */
  slowed: number
  /** Clips without a usable slot. */
  skipped: number
}

export interface SpeedFitOptions {
  /** Hidden candidates take part, and all with their full lengths. */
  includeHidden?: boolean
  allowSpeedUp?: boolean
}

type SlotMap = ReadonlyMap<string, StoryboardSlot>

const storedSpeed = (rate: number): number => Math.max(MIN_FIT_SPEED, Math.round(rate * 1000) / 1000)
const sourceOf = (clip: MixClip): number => clip.sourceDuration || clip.timelineDuration

function fitSingle(draft: MixProject, clipIds: ReadonlySet<string>, slots: SlotMap): SpeedFitCounts {
  const counts: SpeedFitCounts = { equal: 0, slowed: 0, skipped: 0 }
  for (const { track, clip } of listedCandidates(draft, clipIds)) {
    const slot = slots.get(clip.storyboardClipId ?? '')
    if (!slot) {
      counts.skipped++
      continue
    }
    const others = slotCandidates(track, slot.id, clip.id)
    const taken = others.reduce((sum, other) => sum + (other.storyboardHidden ? 0 : other.timelineDuration), 0)
    const room = Math.max(1, slot.timelineDuration - taken)
    if (clip.timelineDuration >= room - 1) {
      counts.equal++
      continue
    }
    const oldEnd = clipEnd(clip)
    const growth = room - clip.timelineDuration
    const source = sourceOf(clip)
    Object.assign(clip, { timelineDuration: room, sourceDuration: source, speed: storedSpeed(source / room) })
    setPlacementLimit(clip, room)
    resyncEditCopies(draft, clip)
    for (const other of others) if (other.timelineStart >= oldEnd) other.timelineStart += growth
    counts.slowed++
  }
  return counts
}

function listedCandidates(draft: MixProject, clipIds: ReadonlySet<string>): { track: MixTrack; clip: MixClip }[] {
  return draft.tracks
    .filter((track) => track.kind === 'video' && !track.locked)
    .flatMap((track) => track.clips.map((clip) => ({ track, clip })))
    .filter(
      ({ clip }) => clipIds.has(clip.id) && clip.kind === 'video' && !clip.storyboardHidden && clip.storyboardClipId,
    )
}

/** All candidates that share a slot on a track get one speed. */
function fitTogether(
  draft: MixProject,
  clipIds: ReadonlySet<string>,
  slots: SlotMap,
  { includeHidden = false, allowSpeedUp = false }: SpeedFitOptions,
): SpeedFitCounts {
  const counts: SpeedFitCounts = { equal: 0, slowed: 0, skipped: 0 }
  for (const [track, listed] of groupBy(listedCandidates(draft, clipIds), (place) => place.track)) {
    for (const [slotId = '', places] of groupBy(listed, ({ clip }) => clip.storyboardClipId)) {
      const members = includeHidden ? slotCandidates(track, slotId) : places.map(({ clip }) => clip)
      const slot = slots.get(slotId)
      if (!slot) counts.skipped += members.length
      else {
        const changed = fitGroup(draft, members.sort(compareCandidates), slot, includeHidden, allowSpeedUp)
        if (changed > 0) counts.slowed += changed
        else counts.equal += members.length
      }
    }
  }
  return counts
}

/** Lays the clips end to end over the slot and answers how many changed. */
function fitGroup(
  draft: MixProject,
  members: readonly MixClip[],
  slot: StoryboardSlot,
  fullLength: boolean,
  allowSpeedUp: boolean,
): number {
  const present = members.reduce((sum, clip) => sum + clip.timelineDuration, 0)
  if (!fullLength && present >= slot.timelineDuration - 1) return 0
  const sources = members.map((clip) => {
    const longest = Math.max(clip.placementMaxDuration, clip.timelineDuration, sourceOf(clip))
    return Math.max(1, sourceOf(clip), fullLength ? Math.round(longest * speedOf(clip)) : 0)
  })
  const total = sources.reduce((sum, source) => sum + source, 0)
  const rate = clamp(total / slot.timelineDuration, MIN_FIT_SPEED, allowSpeedUp ? Number.POSITIVE_INFINITY : 1)
  const isOverfull = total / rate > slot.timelineDuration + 1
  let changed = 0
  let cursor = slot.timelineStart
  members.forEach((clip, index) => {
    const before = { ...clip }
    const source = sources[index] ?? 1
    const wanted = Math.max(1, Math.round(source / rate))
    const room = clipEnd(slot) - cursor
    const length = index === members.length - 1 ? room : Math.min(wanted, room)
    const isCut = isOverfull && length < wanted
    clip.timelineStart = cursor
    clip.timelineDuration = length
    clip.speed = storedSpeed(rate)
    clip.sourceDuration = isCut ? Math.round(length * rate) : source
    clip.storyboardHidden = length === 0
    // What had to be cut comes back as soon as the slot has room for it.
    setPlacementLimit(clip, isCut ? wanted : length)
    cursor += length
    const isRetimed =
      clip.timelineStart !== before.timelineStart ||
      clip.timelineDuration !== before.timelineDuration ||
      clip.speed !== speedOf(before)
    if (isRetimed || before.storyboardHidden) changed++
    if (length > 0) resyncEditCopies(draft, clip)
    else dropStaleEditMirrors(draft, clip.id)
  })
  return changed
}

/** "fill-single" gives each clip the room that its slot has left; "fill-storyboard" re-times a slot's clips together. */
export function fitSpeedToSlots(
  project: MixProject,
  clipIds: ReadonlySet<string>,
  mode: 'fill-single' | 'fill-storyboard' = 'fill-storyboard',
  options: SpeedFitOptions = {},
): { project: MixProject; result: SpeedFitCounts } {
  let result: SpeedFitCounts = { equal: 0, slowed: 0, skipped: 0 }
  const fitted = editAnew(project, (draft) => {
    const slots = new Map(slotsOf(draft).flatMap((slot) => (slot.timelineDuration > 0 ? [[slot.id, slot]] : [])))
    result = mode === 'fill-single' ? fitSingle(draft, clipIds, slots) : fitTogether(draft, clipIds, slots, options)
    noteSourceStarts(draft)
    return true
  })
  return { project: fitted, result }
}
