// Switching clips, or the sound of video clips, on and off. Copies on the edit track and their sources go together.
import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { edit, findUnlockedClip } from '../document/edit'
import { groupBy } from '../document/group-by'
import { clipPlaces, editTrackOf, isClipLocked } from '../document/lookup'
import { syncTrackMutedFromClips } from '../tracks/track-layout'

/** Finds a clip's copies, and the clips that it or they are copies of. The clip itself comes first. */
function linksOf(project: MixProject): (clip: MixClip) => MixClip[] {
  const copies = groupBy(editTrackOf(project)?.clips ?? [], (copy) => copy.editSourceClipId)
  const sources = clipPlaces(project, copies.keys())
  return (clip) => {
    const family = [clip, ...(copies.get(clip.id) ?? [])]
    return [...family, ...family.flatMap((member) => sources.get(member.editSourceClipId ?? '')?.clip ?? [])]
  }
}

export const setClipsDisabled = (project: MixProject, clipIds: readonly string[], disabled: boolean): MixProject =>
  edit(project, (draft) => {
    const linked = linksOf(draft)
    const places = [...clipPlaces(draft, clipIds).values()].filter((place) => !isClipLocked(draft, place))
    for (const clip of places.flatMap((place) => linked(place.clip))) {
      if (disabled) clip.disabled = true
      else delete clip.disabled
    }
    return places.length > 0
  })

/** Switches the sound of a video clip, and with it that of all its track offers for the same slot. */
export const toggleVideoClipAudio = (project: MixProject, clipId: string): MixProject =>
  edit(project, (draft) => {
    const place = findUnlockedClip(draft, clipId)
    if (place?.clip.kind !== 'video') return false
    const { clip, track } = place
    const audioMuted = !clip.audioMuted
    const isMeant = (other: MixClip) =>
      other === clip ||
      (other.kind === 'video' && !!clip.storyboardClipId && other.storyboardClipId === clip.storyboardClipId)
    const changed = new Set(track.clips.filter(isMeant).flatMap(linksOf(draft)))
    for (const other of changed) Object.assign(other, { audioMuted, audioManualOverride: true })
    for (const other of draft.tracks)
      if (other.clips.some((candidate) => changed.has(candidate))) syncTrackMutedFromClips(other)
    return true
  })
