// Copies on the edit track: how long they are, how they follow their sources, and when they go with them.

import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { clampVolume } from '../document/clip-values'
import { setPlacementLimit } from '../document/edit'
import { type ClipPlace, clipEnd, clipPlaces, editTrackOf, sourceLength, speedOf } from '../document/lookup'
import { voiceSlotKey } from '../document/track-rules'

/** How long a clip's copy is: as trimmed or sped, else as long as its place and its source allow. */
export function editCopyLength(clip: MixClip): Pick<MixClip, 'timelineDuration' | 'sourceDuration'> {
  const remaining = clip.sourceTotalDuration - clip.sourceStart
  if (clip.trimmedDuration) {
    const source = Math.max(1, Math.round(clip.trimmedDuration * speedOf(clip)))
    return { timelineDuration: clip.trimmedDuration, sourceDuration: Math.min(Math.max(1, remaining), source) }
  }
  if (speedOf(clip) !== 1) return { timelineDuration: clip.timelineDuration, sourceDuration: clip.sourceDuration }
  const length = Math.min(clip.placementMaxDuration, Math.max(remaining, clip.sourceDuration, 0))
  return { timelineDuration: length, sourceDuration: length }
}

export const editCopiesOf = (project: MixProject, clipId: string): MixClip[] =>
  editTrackOf(project)?.clips.filter((copy) => copy.editSourceClipId === clipId) ?? []

/** The copies of a clip sound as loud as the clip itself. */
export function setVolume(draft: MixProject, clip: MixClip, volume: number): void {
  for (const target of [clip, ...editCopiesOf(draft, clip.id)]) target.volume = clampVolume(volume)
}

/** Gives a clip's copies its speed and length; copies of its kind that stand behind them move along. */
export function resyncEditCopies(draft: MixProject, clip: MixClip): void {
  const length = clip.timelineDuration || clip.placementMaxDuration
  for (const copy of editCopiesOf(draft, clip.id)) {
    const oldEnd = clipEnd(copy)
    const growth = length - copy.timelineDuration
    copy.timelineDuration = length
    copy.sourceDuration = clip.sourceDuration || sourceLength(clip, length)
    copy.sourceTotalDuration = Math.max(copy.sourceTotalDuration, copy.sourceStart + copy.sourceDuration)
    if (clip.speed !== undefined) copy.speed = clip.speed
    setPlacementLimit(copy, Math.max(1, clip.placementMaxDuration))
    for (const other of growth === 0 ? [] : (editTrackOf(draft)?.clips ?? [])) {
      if (other === copy || other.kind !== copy.kind || other.timelineStart < oldEnd) continue
      other.timelineStart = Math.max(clipEnd(copy), other.timelineStart + growth)
    }
  }
}

/** Slots of voice groups in which nothing is left after the given clips were deleted. */
export function emptiedVoiceSlots(deleted: readonly ClipPlace[], project: MixProject): Set<string> {
  const keys = new Set(
    deleted.flatMap(({ clip, track }) => voiceSlotKey(track.voiceGroupId, clip.storyboardClipId) ?? []),
  )
  for (const track of keys.size > 0 ? project.tracks : []) {
    if (track.kind !== 'voice' && track.kind !== 'text') continue
    for (const clip of track.clips) keys.delete(voiceSlotKey(track.voiceGroupId, clip.storyboardClipId) ?? '')
  }
  return keys
}

const chainOf = (copy: MixClip): string => copy.editSourceRootClipId || copy.editSourceClipId || copy.id

/** Removes the copies whose clip, track or voice-group slot is gone, each with the whole chain it belongs to. */
export function dropOrphanEditCopies(
  draft: MixProject,
  deletedClipIds: ReadonlySet<string>,
  emptiedSlots: ReadonlySet<string>,
  deletedTrackIds: ReadonlySet<string> = new Set(),
): void {
  const editTracks = draft.tracks.filter((track) => track.kind === 'edit' && track.clips.length > 0)
  if (editTracks.length === 0) return
  const sources = clipPlaces(
    draft,
    editTracks.flatMap((track) => track.clips.map((copy) => copy.editSourceClipId)),
  )
  const groupOf = new Map(draft.tracks.map((track) => [track.id, track.voiceGroupId]))
  const isOrphan = (copy: MixClip): boolean => {
    const { editSourceClipId = '', editSourceRootClipId = '', editSourceTrackId = '' } = copy
    return (
      deletedClipIds.has(editSourceClipId) ||
      (deletedClipIds.has(editSourceRootClipId) && !sources.has(editSourceClipId)) ||
      deletedTrackIds.has(editSourceTrackId) ||
      emptiedSlots.has(voiceSlotKey(groupOf.get(editSourceTrackId), copy.storyboardClipId) ?? '')
    )
  }
  const chains = new Set(editTracks.flatMap((track) => track.clips.filter(isOrphan).map(chainOf)))
  for (const track of chains.size > 0 ? editTracks : []) {
    track.clips = track.clips.filter((copy) => !chains.has(chainOf(copy)))
  }
}
