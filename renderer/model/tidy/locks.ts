import type { MixProject, MixTrack } from '../../../common/records/mix-project'

/** The tracks that a tidy-up leaves alone: locked ones, and the other lane of a locked voice lane. */
export function lockedTracks(project: MixProject): Set<MixTrack> {
  const groups = new Set(project.tracks.flatMap((track) => (track.locked && track.voiceGroupId) || []))
  return new Set(project.tracks.filter((track) => track.locked || groups.has(track.voiceGroupId ?? '')))
}
