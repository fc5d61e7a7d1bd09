// Voice and subtitles of a slot as the edit track shows them.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { isSubtitleLane } from '../document/track-rules'

const isVoiceCopy = (clip: MixClip): boolean => clip.kind === 'voice' || clip.kind === 'text'

/** The voice group whose clips the edit track shows, those of the given slot first. */
export function voiceGroupOfEditCopies(
  project: MixProject,
  editTrack: MixTrack | undefined,
  slotId: string | undefined,
): string | undefined {
  const copies = editTrack?.clips.filter((clip) => isVoiceCopy(clip) && clip.editSourceTrackId) ?? []
  const copy = copies.find((clip) => clip.storyboardClipId === slotId) ?? copies[0]
  return copy && project.tracks.find((track) => track.id === copy.editSourceTrackId)?.voiceGroupId
}

export function subtitleLaneOfEditCopies(
  project: MixProject,
  editTrack: MixTrack | undefined,
  slotId: string | undefined,
): MixTrack | undefined {
  const groupId = voiceGroupOfEditCopies(project, editTrack, slotId)
  return groupId ? project.tracks.find((track) => isSubtitleLane(track) && track.voiceGroupId === groupId) : undefined
}

export function laneAcceptsCopiedClip(track: MixTrack, clip: Pick<MixClip, 'kind'>): boolean {
  if (track.locked) return false
  return clip.kind === 'voice' ? track.kind === 'voice' : clip.kind === 'text' && isSubtitleLane(track)
}

export function dropVoiceCopiesFromEditTracks(project: MixProject): void {
  for (const track of project.tracks) {
    if (track.kind === 'edit') track.clips = track.clips.filter((clip) => !isVoiceCopy(clip))
  }
}

/** Order of a slot's copies on the edit track: texts, then voice, then the rest. */
export const clipOrderRank = (clip: Pick<MixClip, 'kind'>): number =>
  clip.kind === 'text' ? 0 : clip.kind === 'voice' || clip.kind === 'audio' ? 1 : 2
