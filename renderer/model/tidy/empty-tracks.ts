// Videos of a slot move down to the lowest tracks that are free there, and tracks left empty go.
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { groupBy } from '../document/group-by'
import { clipEnd, compareClips, slotsOf } from '../document/lookup'
import { canDeleteTrack, isFreeTextTrack, isOrdinaryVideoTrack, isStickerTrack } from '../document/track-rules'
import { dropStaleEditMirrors } from '../slots/mirrors'
import { normalizeTrackLayout } from '../tracks/track-layout'
import { lockedTracks } from './locks'

const overlap = (clip: MixClip, slot: StoryboardSlot): number =>
  Math.min(clipEnd(clip), clipEnd(slot)) - Math.max(clip.timelineStart, slot.timelineStart)

const distance = (clip: MixClip, slot: StoryboardSlot): number =>
  Math.max(slot.timelineStart - clip.timelineStart, clip.timelineStart - clipEnd(slot), 0)

/** The slot a clip belongs to, else the one it shares most time with or stands nearest to. */
function slotFinder(slots: readonly StoryboardSlot[]): (clip: MixClip) => StoryboardSlot | undefined {
  const byId = new Map(slots.map((slot) => [slot.id, slot]))
  const best = (rate: (slot: StoryboardSlot) => number) =>
    slots.reduce<StoryboardSlot | undefined>((found, slot) => (found && rate(found) >= rate(slot) ? found : slot), undefined)
  return (clip) => {
    const own = byId.get(clip.storyboardClipId ?? '')
    if (own) return own
    const shared = best((slot) => overlap(clip, slot))
    return shared && overlap(clip, shared) > 0 ? shared : best((slot) => -distance(clip, slot))
  }
}

/** Changes the working copy and answers how many tracks gave a slot's clips to another one. */
export function packSlotVideoTracks(draft: MixProject): number {
  const locked = lockedTracks(draft)
  const fromBelow = draft.tracks
    .filter((track) => isOrdinaryVideoTrack(track) && !track.preserveName && !locked.has(track))
    .filter((track) => !track.acceptsDrop || track.clips.length > 0)
    .reverse()
  const targets = fromBelow.filter((track) => !track.acceptsDrop)
  if (fromBelow.length < 2 || targets.length === 0) return 0
  const slots = slotsOf(draft)
  const slotOf = slotFinder(slots)
  const places = fromBelow.flatMap((track) => track.clips.map((clip) => ({ track, clip })))
  const bySlot = groupBy(places, ({ clip }) => slotOf(clip))
  const moved: MixClip[] = []
  let count = 0
  for (const slot of slots) {
    const groups = [...groupBy(bySlot.get(slot) ?? [], ({ track }) => track)]
    const homes = groups.length > 0 ? homesFor(groups.map(([track]) => track), targets, slot, slotOf) : []
    groups.forEach(([track, content], index) => {
      const home = homes[index] ?? track
      if (home === track) return
      const clips = content.map(({ clip }) => clip)
      track.clips = track.clips.filter((clip) => !clips.includes(clip))
      home.clips.push(...clips)
      moved.push(...clips)
      count++
    })
  }
  for (const track of fromBelow) track.clips.sort(compareClips)
  for (const clip of moved) dropStaleEditMirrors(draft, clip.id)
  return count
}

/** The lowest tracks on which no other slot's clip reaches into the slot; the present ones when these don't suffice. */
function homesFor(
  present: readonly MixTrack[],
  targets: readonly MixTrack[],
  slot: StoryboardSlot,
  slotOf: (clip: MixClip) => StoryboardSlot | undefined,
): readonly MixTrack[] {
  const free = targets.filter((track) => !track.clips.some((clip) => slotOf(clip) !== slot && overlap(clip, slot) > 0))
  return free.length >= present.length ? free : present
}

/** Changes the working copy and answers how many tracks went. A voice group goes when all of it is empty. */
export function dropEmptyTracks(draft: MixProject): number {
  const locked = lockedTracks(draft)
  const usedGroups = new Set(draft.tracks.flatMap((track) => (track.clips.length > 0 && track.voiceGroupId) || []))
  const isSpare = (track: MixTrack) =>
    track.clips.length === 0 &&
    canDeleteTrack(track) &&
    !isFreeTextTrack(track) &&
    !isStickerTrack(track) &&
    !locked.has(track) &&
    !usedGroups.has(track.voiceGroupId ?? '')
  const kept = draft.tracks.filter((track) => !isSpare(track))
  const removed = draft.tracks.length - kept.length
  if (removed === 0) return 0
  draft.tracks = kept
  normalizeTrackLayout(draft)
  return removed
}
