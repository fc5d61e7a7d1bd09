import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { editAnew } from '../document/edit'
import { type ClipPlace, clipEnd, clipPlaces, storyboardSlotAtOrEnd } from '../document/lookup'
import { isOrdinaryVideoTrack } from '../document/track-rules'
import { clipSpanWithinSlot } from '../slots/placement'
import { normalizeTrackLayout } from '../tracks/track-layout'
import { readMove } from './move'
import { applyMove } from './move-clip'

/** The tracks that a clip of this one can change to, from top to bottom. */
export const tracksLike = (project: MixProject, track: MixTrack): MixTrack[] =>
  project.tracks.filter(
    (other) =>
      other.kind === track.kind && other.voiceLane === track.voiceLane && other.compositeRole === track.compositeRole,
  )

/** For each track the one that many places further down among those like it, if there is one. */
export function tracksBeside(project: MixProject, lanes: number): Map<MixTrack, MixTrack | undefined> {
  const beside = (track: MixTrack, alike = tracksLike(project, track)) => alike[alike.indexOf(track) + lanes]
  return new Map(project.tracks.map((track) => [track, lanes === 0 ? track : beside(track)]))
}

/** A full slot passes a dropped candidate on to the next one, where nobody pointed to. */
export const joinsSlotAt = (project: MixProject, clip: MixClip | undefined, tick: number): boolean =>
  clip?.storyboardClipId === storyboardSlotAtOrEnd(project, tick)?.id

/** Whoever goes ahead moves first, so that nobody finds his place still taken by one of the others. */
function inDrivingOrder(project: MixProject, places: Iterable<ClipPlace>, ticks: number, lanes: number): ClipPlace[] {
  const row = new Map(project.tracks.map((track, index) => [track, index]))
  const ahead = (a: ClipPlace, b: ClipPlace) => (row.get(b.track) ?? 0) - (row.get(a.track) ?? 0)
  const later = (a: ClipPlace, b: ClipPlace) => b.clip.timelineStart - a.clip.timelineStart
  return [...places].sort((a, b) => Math.sign(lanes) * ahead(a, b) || (ticks < 0 ? -1 : 1) * later(a, b))
}

/** Candidates go by the slot under their middle, since their start lies on the edge between two. */
function wantedTick(project: MixProject, { clip, track }: ClipPlace, ticks: number): number {
  if (!isOrdinaryVideoTrack(track)) return clip.timelineStart + ticks
  return Math.floor((clip.timelineStart + (clipSpanWithinSlot(project, clip)?.end ?? clipEnd(clip))) / 2) + ticks
}

/**
 * Moves clips by the same time and the same number of tracks. Candidates join the slot under their middle; every other
 * clip must arrive exactly where it was sent. The very same project means that one of them can't go, so none did.
 */
export function moveClips(project: MixProject, clipIds: Iterable<string>, ticks: number, lanes = 0): MixProject {
  const places = inDrivingOrder(project, clipPlaces(project, clipIds).values(), ticks, lanes)
  const beside = tracksBeside(project, lanes)
  // The first clip turns an empty drop target into a track with a new id; the others must follow it there.
  const targets = new Map<string, MixTrack>()
  return editAnew(project, (draft) => {
    const arriveAll = places.every((place) => {
      const target = beside.get(place.track)
      if (!target || place.clip.kind === 'edit') return false
      const timelineStart = wantedTick(project, place, ticks)
      const targetTrackId = targets.get(target.id)?.id ?? target.id
      const request = { clipId: place.clip.id, sourceTrackId: place.track.id, targetTrackId, patch: { timelineStart } }
      const move = readMove(draft, request)
      if (!move) return false
      targets.set(target.id, move.target)
      // A track that runs empty may only go when all of them have arrived.
      if (!applyMove(move, () => {})) return false
      if (isOrdinaryVideoTrack(place.track)) return joinsSlotAt(project, move.clip, timelineStart)
      return move.target.clips.includes(move.clip) && move.clip.timelineStart === timelineStart
    })
    if (arriveAll) normalizeTrackLayout(draft)
    return arriveAll
  })
}
