// Videos from the library become candidates of a storyboard slot.
import type { MaterialPayload } from '../../../common/material'
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { coverClips } from '../document/edit'
import { idStamp } from '../document/ids'
import { editTrackOf, slotsOf, storyboardSlotAtOrEnd, storyboardTrackOf } from '../document/lookup'
import { fillEditTrack } from '../edit-track/fill'
import { firstSlotGap, rankAmong, slotCandidates, slotTailSpace } from '../slots/packing'
import { ensureFirstStoryboardSlot } from '../slots/placement'
import { ensureTextTracks } from '../tracks/text-groups'
import { normalizeTrackLayout, promoteVideoDropTarget } from '../tracks/track-layout'
import { ensureDefaultVoiceGroup } from '../tracks/voice-groups'
import { clipOfMaterial, materialTicks, type NewClip } from './material-clip'

/** The slot at a time; the first video of a project makes the first slot. Nothing when no slot can take a video there. */
export function slotForVideo(
  draft: MixProject,
  tick: number,
  idPrefix: string,
  length: number,
): StoryboardSlot | undefined {
  if (slotsOf(draft).length > 0) return storyboardSlotAtOrEnd(draft, tick)
  return storyboardTrackOf(draft)?.locked ? undefined : ensureFirstStoryboardSlot(draft, idPrefix, length)
}

/** Puts a clip behind the slot's last candidate, else into the first gap; false when the slot is full. */
export function addCandidate(track: MixTrack, slot: StoryboardSlot, clip: MixClip): boolean {
  const length = clip.timelineDuration
  const place = slotTailSpace(track, clip.id, slot, length) ?? firstSlotGap(track, clip.id, slot, length)
  if (!place) return false
  rankAmong(slotCandidates(track, slot.id), Object.assign(clip, place))
  track.clips.push(Object.assign(clip, { storyboardClipId: slot.id, storyboardHidden: false }))
  return true
}

/** Whether the edit track shows what a video track offers for a slot. */
export const isShownOnEditTrack = (draft: MixProject, track: MixTrack, slotId: string): boolean =>
  !!editTrackOf(draft)?.clips.some(
    (copy) => copy.kind === 'video' && copy.storyboardClipId === slotId && copy.editSourceTrackId === track.id,
  )

/** The tracks that a project with videos needs. */
export function ensureVideoCompanions(draft: MixProject): void {
  ensureDefaultVoiceGroup(draft)
  ensureTextTracks(draft)
}

export function dropVideo(
  draft: MixProject,
  track: MixTrack,
  item: MaterialPayload,
  tick: number,
  ids: NewClip,
): boolean {
  const slot = slotForVideo(draft, tick, ids.id, materialTicks(item))
  const clip = clipOfMaterial(item, ids, tick)
  if (!slot || !addCandidate(track, slot, clip)) return false
  ensureVideoCompanions(draft)
  promoteVideoDropTarget(draft, track)
  coverClips(draft, [clip])
  normalizeTrackLayout(draft)
  if (isShownOnEditTrack(draft, track, slot.id))
    fillEditTrack(draft, track.id, slot.id, 'video', `${clip.id}-edit-${idStamp()}`)
  return true
}
