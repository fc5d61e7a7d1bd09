import type { MixClip, MixProject, MixTrack, TextStyle } from '../../../common/records/mix-project'
import { findClip } from '../document/lookup'
import { isCompositeTextTrack, isFreeTextTrack } from '../document/track-rules'

/** Whether texts of a track are spoken or free; an edit-track copy follows the track it came from. */
export function textKindOfTrack(
  project: MixProject,
  track: MixTrack,
  clip: Pick<MixClip, 'editSourceTrackId'>,
): 'free' | 'voice' | undefined {
  if (track.kind === 'edit') {
    const home = project.tracks.find((candidate) => candidate.id === clip.editSourceTrackId)
    return home && isFreeTextTrack(home) ? 'free' : 'voice'
  }
  if (track.kind !== 'text') return undefined
  return isFreeTextTrack(track) || isCompositeTextTrack(track) ? 'free' : 'voice'
}

function restyle(
  project: MixProject,
  style: Partial<TextStyle>,
  isMeant: (clip: MixClip, track: MixTrack) => boolean,
): MixProject {
  let changed = false
  const tracks = project.tracks.map((track) => {
    if (track.kind !== 'text' && track.kind !== 'edit') return track
    const clips = track.clips.map((clip) => {
      if (clip.kind !== 'text' || !isMeant(clip, track)) return clip
      changed = true
      return { ...clip, textStyle: { ...clip.textStyle, ...style } as TextStyle }
    })
    return { ...track, clips }
  })
  return changed ? { ...project, tracks } : project
}

/** A spoken text passes its new style to all spoken texts, unless `wholeGroup` is off; a free text only to its copies. */
export function applyTextStyle(
  project: MixProject,
  clipId: string,
  style: Partial<TextStyle>,
  wholeGroup = true,
): MixProject {
  const place = findClip(project, clipId)
  if (place?.clip.kind !== 'text') return project
  const kind = textKindOfTrack(project, place.track, place.clip)
  if (!kind) return project
  if (wholeGroup && kind === 'voice') {
    return restyle(project, style, (clip, track) => textKindOfTrack(project, track, clip) === 'voice')
  }
  const root = place.clip.editSourceRootClipId || place.clip.editSourceClipId || clipId
  return restyle(
    project,
    style,
    ({ id, editSourceClipId, editSourceRootClipId }) =>
      id === clipId ||
      id === root ||
      editSourceClipId === clipId ||
      editSourceClipId === root ||
      editSourceRootClipId === root,
  )
}
