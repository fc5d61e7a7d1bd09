import type { MixProject } from '../../../common/records/mix-project'
import { clipPlaces, editTrackOf, storyboardSlotById } from '../document/lookup'
import { isVoiceLane } from '../document/track-rules'
import { relaySlotCandidates, slotCandidates } from './packing'
import { keepVoicesApart } from './voice-pieces'

/** Copies note where their sources stand; one that differs later is known to be out of date. */
export function noteSourceStarts(project: MixProject): void {
  const copies = editTrackOf(project)?.clips ?? []
  if (copies.length === 0) return
  const places = clipPlaces(project)
  for (const copy of copies) {
    const source = places.get(copy.editSourceClipId ?? '')
    if (source) copy.editSourceTimelineStart = source.clip.timelineStart
  }
}

/**
 * After copies on the edit track wrote their times back, their sources share the slot again, while the copies keep
 * their places. Changes the working copy.
 */
export function settleEditSources(project: MixProject, slotId: string | undefined): void {
  const slot = storyboardSlotById(project, slotId)
  const copies = slot ? slotCandidates(editTrackOf(project) ?? { clips: [] }, slot.id) : []
  if (!slot || copies.length === 0) return
  const homes = new Set(copies.map((copy) => copy.editSourceTrackId))
  for (const track of project.tracks.filter((candidate) => homes.has(candidate.id))) {
    if (track.kind === 'video') relaySlotCandidates(project, track, slot.id)
    if (isVoiceLane(track)) keepVoicesApart(slotCandidates(track, slot.id), slot)
  }
  noteSourceStarts(project)
}
