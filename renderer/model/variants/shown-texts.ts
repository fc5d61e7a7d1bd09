// The texts of a timeline that are seen: those of hidden tracks are not, and a copy on the edit track stands for its source.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { trackById } from '../document/lookup'
import { isCompositeLane, isFreeTextTrack } from '../document/track-rules'
import { textGroupIdOf } from '../tracks/text-groups'

export interface ShownText {
  clip: MixClip
  track: MixTrack
  voiceGroupId?: string
  /** Of free texts: each variant shows one group. */
  textGroupId?: string
}

export const isWrittenText = (clip: MixClip): boolean => clip.kind === 'text' && clip.name.trim() !== ''

const hidesTexts = (track: MixTrack | undefined): boolean => !!track?.textHidden || track?.visible === false

export function shownTextsOf(project: MixProject): ShownText[] {
  const editClips = project.tracks.filter((track) => track.kind === 'edit').flatMap((track) => track.clips)
  const mirrored = new Set(editClips.map((clip) => clip.editSourceClipId))
  return project.tracks.flatMap((track) => {
    const isLane = track.kind === 'text' && !isCompositeLane(track)
    if ((!isLane && track.kind !== 'edit') || hidesTexts(track)) return []
    return track.clips.flatMap((clip) => {
      const home = isLane ? track : trackById(project, clip.editSourceTrackId)
      if (!isWrittenText(clip) || hidesTexts(home) || (isLane && mirrored.has(clip.id))) return []
      const textGroupId = home && isFreeTextTrack(home) ? textGroupIdOf(home) : undefined
      return [{ clip, track, voiceGroupId: track.voiceGroupId || home?.voiceGroupId, textGroupId }]
    })
  })
}
