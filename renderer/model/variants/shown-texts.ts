// The texts of a timeline that are seen: those of hidden tracks are not. What the edit track shows are only copies of them.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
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

export const shownTextsOf = (project: MixProject): ShownText[] =>
  project.tracks
    .filter((track) => track.kind === 'text' && !isCompositeLane(track) && !track.textHidden && track.visible)
    .flatMap((track) => {
      const textGroupId = isFreeTextTrack(track) ? textGroupIdOf(track) : undefined
      const { voiceGroupId } = track
      return track.clips.filter(isWrittenText).map((clip) => ({ clip, track, voiceGroupId, textGroupId }))
    })
