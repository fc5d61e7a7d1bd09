// Switching clips, or the sound of video clips, on and off. Copies on the edit track and their sources go together.
import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { edit, findUnlockedClip } from '../document/edit'
import { findClip } from '../document/lookup'
import { editCopiesOf } from '../edit-track/follow-clip'
import { syncTrackMutedFromClips } from '../tracks/track-layout'

/** The clip with its copies, and with the clips that it or they are copies of. */
function linkedClips(project: MixProject, clip: MixClip): Set<MixClip> {
  const linked = new Set([clip, ...editCopiesOf(project, clip.id)])
  for (const { editSourceClipId } of [...linked]) {
    const source = findClip(project, editSourceClipId)
    if (source) linked.add(source.clip)
  }
  return linked
}

export const setClipsDisabled = (project: MixProject, clipId: string, disabled: boolean): MixProject =>
  edit(project, (draft) => {
    const place = findUnlockedClip(draft, clipId)
    if (!place) return false
    for (const clip of linkedClips(draft, place.clip)) {
      if (disabled) clip.disabled = true
      else delete clip.disabled
    }
    return true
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
    const changed = new Set(track.clips.filter(isMeant).flatMap((other) => [...linkedClips(draft, other)]))
    for (const other of changed) Object.assign(other, { audioMuted, audioManualOverride: true })
    for (const other of draft.tracks)
      if (other.clips.some((candidate) => changed.has(candidate))) syncTrackMutedFromClips(other)
    return true
  })
