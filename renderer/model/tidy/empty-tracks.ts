// Videos of a slot move down to the lowest tracks that are free there, and tracks left empty go.
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { groupBy } from '../document/group-by'
import { clipEnd, compareClips, slotsOf } from '../document/lookup'
import { canDeleteTrack, isFreeTextTrack, isOrdinaryVideoTrack, isStickerTrack } from '../document/track-rules'
import { dropStaleEditMirrors } from '../edit-track/write-back'
import { normalizeTrackLayout } from '../tracks/track-layout'
import { lockedTracks } from './locks'

const overlap = (clip: MixClip, slot: StoryboardSlot): number =>
  Math.min(clipEnd(clip), clipEnd(slot)) - Math.max(clip.timelineStart, slot.timelineStart)

const distance = (clip: MixClip, slot: StoryboardSlot): number =>
  Math.max(slot.timelineStart - clip.timelineStart, clip.timelineStart - clipEnd(slot), 0)

interface VideoPlace {
  track: MixTrack
  clip: MixClip
  slot: StoryboardSlot
}

/** The slot a clip belongs to, else the one it shares most time with or stands nearest to. */
function slotFinder(slots: readonly StoryboardSlot[]): (clip: MixClip) => StoryboardSlot | undefined {
  const byId = new Map(slots.map((slot) => [slot.id, slot]))
  const best = (clip: MixClip, rate: (clip: MixClip, slot: StoryboardSlot) => number) =>
    slots.reduce((found, slot) => (rate(clip, slot) > rate(clip, found) ? slot : found), slots[0] as StoryboardSlot)
  return (clip) => {
    const own = byId.get(clip.storyboardClipId ?? '')
    if (own || slots.length === 0) return own
    const shared = best(clip, overlap)
    return overlap(clip, shared) > 0 ? shared : best(clip, (other, slot) => -distance(other, slot))
  }
}

/** Clips that reach from their own slots into others. */
function intruders(places: readonly VideoPlace[], slots: readonly StoryboardSlot[]): Map<StoryboardSlot, VideoPlace[]> {
  const found = new Map<StoryboardSlot, VideoPlace[]>()
  for (const place of places) {
    if (overlap(place.clip, place.slot) === place.clip.timelineDuration) continue
    for (const slot of slots) {
      if (slot !== place.slot && overlap(place.clip, slot) > 0) found.set(slot, [...(found.get(slot) ?? []), place])
    }
  }
  return found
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
  const places = fromBelow.flatMap((track) =>
    track.clips.flatMap((clip): VideoPlace[] => {
      const slot = slotOf(clip)
      return slot ? [{ track, clip, slot }] : []
    }),
  )
  const bySlot = groupBy(places, ({ slot }) => slot)
  const reaching = intruders(places, slots)
  const moved: VideoPlace[] = []
  let count = 0
  for (const slot of slots) {
    const blocked = new Set(reaching.get(slot)?.map(({ track }) => track))
    const free = targets.filter((track) => !blocked.has(track))
    const groups = [...groupBy(bySlot.get(slot) ?? [], ({ track }) => track).values()]
    // Without a free track for each, all stay: one would land on another.
    if (free.length < groups.length) continue
    groups.forEach((group, index) => {
      const home = free[index]
      if (!home || group[0]?.track === home) return
      for (const place of group) place.track = home
      moved.push(...group)
      count++
    })
  }
  if (count > 0) {
    const byTrack = groupBy(places, ({ track }) => track)
    for (const track of fromBelow) track.clips = (byTrack.get(track) ?? []).map(({ clip }) => clip).sort(compareClips)
  }
  for (const { clip } of moved) dropStaleEditMirrors(draft, clip.id)
  return count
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
