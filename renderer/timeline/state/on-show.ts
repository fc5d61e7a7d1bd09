// Slots offer several pictures and voices, and only one text group and one piece of music are on show at a time.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { shownCandidate, shownVoiceGroupId } from '../../model/commands/selection'
import { slotsOf } from '../../model/document/lookup'
import { isFreeTextTrack, isOrdinaryVideoTrack } from '../../model/document/track-rules'
import { textGroupIdOf, textGroupsOf } from '../../model/tracks/text-groups'

export interface OnShow {
  /** Slot to the track whose candidates are its picture. */
  pictures: ReadonlyMap<string | undefined, string | undefined>
  /** Slot to the voice group that speaks there. */
  voices: ReadonlyMap<string | undefined, string | undefined>
  textGroupId?: string
  musicTrackId?: string
}

/** On show in a slot that is switched off: films leave it out, so none of its pictures and voices may play. */
const NOTHING = 'nothing'

const known = new WeakMap<MixProject, OnShow>()

/** Asked for by the rows and by the preview after every change, hence kept with its document. */
export function onShow(project: MixProject): OnShow {
  const found = known.get(project)
  if (found) return found
  const made = findOnShow(project)
  known.set(project, made)
  return made
}

function findOnShow(project: MixProject): OnShow {
  const { activeSelection } = project
  const slots = slotsOf(project)
  const videos = project.tracks.filter(isOrdinaryVideoTrack)
  const homeOf = (clip: MixClip | undefined) => clip && videos.find((track) => track.clips.includes(clip))?.id
  const groups = textGroupsOf(project).filter((group) => group.hasClips)
  const music = project.tracks.filter(
    (track) => track.kind === 'bgm' && track.visible && track.clips.some((clip) => clip.mediaUrl && !clip.disabled),
  )
  return {
    pictures: new Map(slots.map(({ id, disabled }) => [id, disabled ? NOTHING : homeOf(shownCandidate(project, id))])),
    voices: new Map(slots.map(({ id, disabled }) => [id, disabled ? NOTHING : shownVoiceGroupId(project, id)])),
    textGroupId: (groups.find((group) => group.id === activeSelection?.textGroupId) ?? groups[0])?.id,
    musicTrackId: (music.find((track) => track.id === activeSelection?.bgmTrackId) ?? music[0])?.id,
  }
}

/** Whether a clip is what its slot, or the timeline, shows of its kind. The track is the clip's own, not the edit track. */
export function isOnShow({ pictures, voices, textGroupId }: OnShow, clip: MixClip, track: MixTrack): boolean {
  const slotId = clip.storyboardClipId
  if (isOrdinaryVideoTrack(track)) return !pictures.has(slotId) || pictures.get(slotId) === track.id
  if (track.voiceGroupId) return !voices.has(slotId) || voices.get(slotId) === track.voiceGroupId
  return !isFreeTextTrack(track) || textGroupIdOf(track) === textGroupId
}
