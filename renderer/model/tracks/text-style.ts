import type { MixClip, MixProject, MixTrack, TextStyle } from '../../../common/records/mix-project'
import { clipPlaces, findClip, isClipLocked } from '../document/lookup'
import { sameValue } from '../document/share-unchanged'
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

const hasStyle = (clip: MixClip, style: Partial<TextStyle>): boolean =>
  Object.entries(style).every(([field, value]) => sameValue(clip.textStyle?.[field as keyof TextStyle], value))

function restyle(
  project: MixProject,
  style: Partial<TextStyle>,
  isMeant: (clip: MixClip, track: MixTrack) => boolean,
): MixProject {
  const tracks = project.tracks.map((track) => {
    if (track.kind !== 'text' && track.kind !== 'edit') return track
    const clips = track.clips.map((clip) => {
      const isReached = clip.kind === 'text' && isMeant(clip, track) && !isClipLocked(project, { track, clip })
      if (!isReached || hasStyle(clip, style)) return clip
      return { ...clip, textStyle: { ...clip.textStyle, ...style } as TextStyle }
    })
    return clips.some((clip, index) => clip !== track.clips[index]) ? { ...track, clips } : track
  })
  return tracks.some((track, index) => track !== project.tracks[index]) ? { ...project, tracks } : project
}

/** A spoken text passes its new style to all spoken texts, unless `wholeGroup` is off; a free text only to its copies. */
export function applyTextStyle(
  project: MixProject,
  clipId: string,
  style: Partial<TextStyle>,
  wholeGroup = true,
): MixProject {
  const place = findClip(project, clipId)
  const isSpoken = place?.clip.kind === 'text' && textKindOfTrack(project, place.track, place.clip) === 'voice'
  if (!wholeGroup || !isSpoken) return applyTextStyleToClips(project, [clipId], style)
  return restyle(project, style, (clip, track) => textKindOfTrack(project, track, clip) === 'voice')
}

/** Each text passes its new style to the clip it is a copy of and to its copies. */
export function applyTextStyleToClips(
  project: MixProject,
  clipIds: readonly string[],
  style: Partial<TextStyle>,
): MixProject {
  const places = clipPlaces(project, clipIds)
  const chosen = clipIds.flatMap((id) => places.get(id)?.clip ?? []).filter((clip) => clip.kind === 'text')
  const roots = new Set(chosen.map((clip) => clip.editSourceRootClipId || clip.editSourceClipId || clip.id))
  const family = new Set([...roots, ...chosen.map((clip) => clip.id)])
  return restyle(
    project,
    style,
    (clip) =>
      family.has(clip.id) || family.has(clip.editSourceClipId ?? '') || roots.has(clip.editSourceRootClipId ?? ''),
  )
}
