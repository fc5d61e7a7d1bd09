import type { MixClip, MixProject } from '../../../../common/records/mix-project'
import { compareClips, findClip, trackById } from '../../../model/document/lookup'
import { isSubtitleLane } from '../../../model/document/track-rules'

export interface SlotText {
  voiceGroupId: string
  storyboardClipId: string
  text: string
}

const speaksIn = (slotId: string) => (clip: MixClip) =>
  clip.kind === 'text' && !clip.disabled && clip.storyboardClipId === slotId

function voiceGroupOf(project: MixProject, clip: MixClip, slotId: string): string | undefined {
  const track = findClip(project, clip.id)?.track
  return (
    track?.voiceGroupId ??
    trackById(project, clip.editSourceTrackId)?.voiceGroupId ??
    project.tracks.find((lane) => isSubtitleLane(lane) && lane.clips.some(speaksIn(slotId)))?.voiceGroupId
  )
}

/** What the voice says in the slot of a text: all its subtitles together. `edited` is the newest text of that clip. */
export function slotReadText(project: MixProject, clip: MixClip, edited?: string): SlotText | undefined {
  const storyboardClipId = clip.storyboardClipId
  const voiceGroupId = storyboardClipId && voiceGroupOf(project, clip, storyboardClipId)
  if (!voiceGroupId) return undefined
  const editedId = clip.editSourceClipId ?? clip.id
  const text = project.tracks
    .filter((track) => isSubtitleLane(track) && track.voiceGroupId === voiceGroupId)
    .flatMap((track) => track.clips.filter(speaksIn(storyboardClipId)))
    .sort(compareClips)
    .map(({ id, name }) => (id === editedId ? (edited ?? name) : name).trim())
    .filter(Boolean)
    .join('，')
  return text ? { voiceGroupId, storyboardClipId, text } : undefined
}
