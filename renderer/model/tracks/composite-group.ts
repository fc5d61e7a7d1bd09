// The composite group, pictures and texts laid over the mix: a header and its video, text and sticker lanes.
import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { freeId } from '../document/ids'
import { clipEnd, compositeVideoSpan } from '../document/lookup'
import { MIN_CLIP_TICKS } from '../document/time'
import { isCompositeHeader, isCompositeStickerTrack, isCompositeTextTrack } from '../document/track-rules'
import { heightFor, makeTrack, trackIdsOf } from './make-track'

const COMPOSITE_GROUP_ID = 'composite-1'
type CompositeRole = NonNullable<MixTrack['compositeRole']>

const LANES = {
  header: { kind: 'composite', name: '复合轨道', height: 'compositeHeader' },
  video: { kind: 'video', name: '复合视频', height: 'video' },
  text: { kind: 'text', name: '复合文本', height: 'text' },
  sticker: { kind: 'sticker', name: '复合贴纸', height: 'sticker' },
} as const
const ROLES: readonly CompositeRole[] = ['header', 'video', 'text', 'sticker']

export function compositeLaneTrack(project: MixProject, role: CompositeRole): MixTrack {
  const { kind, name, height } = LANES[role]
  const id = freeId(role === 'header' ? COMPOSITE_GROUP_ID : `${COMPOSITE_GROUP_ID}-${role}`, trackIdsOf(project))
  return {
    ...makeTrack(id, kind, name, heightFor(project, height)),
    compositeId: COMPOSITE_GROUP_ID,
    compositeRole: role,
    ...(role === 'header' && { compositeCollapsed: true }),
  }
}

function withFields(track: MixTrack, fields: Partial<MixTrack>): MixTrack {
  const isSame = Object.entries(fields).every(([field, value]) => track[field as keyof MixTrack] === value)
  return isSame ? track : { ...track, ...fields }
}

/**
 * The project with its one composite group directly above the music. Lanes that exist are used again, and other
 * composite tracks only go when they are empty: no clip is lost.
 */
export function ensureCompositeGroup(project: MixProject): MixProject {
  const found = (role: CompositeRole) => project.tracks.find((track) => track.compositeRole === role)
  const standing = new Set(ROLES.map(found))
  const group = ROLES.map((role) => found(role) ?? compositeLaneTrack(project, role))
  const isEmpty = group.every((lane) => lane.clips.length === 0)
  const shaped = group.map((track) => {
    if (track.compositeRole === 'video') return withFields(track, { height: heightFor(project, 'video') })
    if (track.compositeRole !== 'header') return track
    const compositeCollapsed = (standing.has(track) ? track.compositeCollapsed : undefined) ?? isEmpty
    return withFields(track, { height: heightFor(project, 'compositeHeader'), compositeCollapsed })
  })
  const isComposite = (track: MixTrack) => !!track.compositeRole || track.kind === 'composite'
  const tracks = project.tracks.filter((track) => !standing.has(track) && !(isComposite(track) && !track.clips.length))
  const music = tracks.findIndex((track) => track.kind === 'bgm')
  tracks.splice(music < 0 ? tracks.length : music, 0, ...shaped)
  const isUnchanged =
    tracks.length === project.tracks.length && tracks.every((track, index) => track === project.tracks[index])
  return isUnchanged ? project : { ...project, tracks }
}

/** Texts and stickers of the group that follow its first video take that video's span; those left too short go. */
export function syncCompositeOverlays(project: MixProject): MixProject {
  const span = compositeVideoSpan(project)
  if (!span || span.duration < MIN_CLIP_TICKS || !project.tracks.some(isCompositeHeader)) return project
  let changed = false
  let end = Math.max(project.duration, span.end)
  const tracks = project.tracks.map((track) => {
    if (!isCompositeTextTrack(track) && !isCompositeStickerTrack(track)) return track
    const clips = track.clips.flatMap((clip) => {
      if (clip.kind !== 'text' && clip.kind !== 'sticker') return [clip]
      const timelineStart = clip.compositeSynced ? span.start : clip.timelineStart
      const length = clip.compositeSynced ? span.duration : clip.timelineDuration
      if (length < MIN_CLIP_TICKS) return []
      if (timelineStart === clip.timelineStart && length === clip.timelineDuration) return [clip]
      const sourceTotalDuration = Math.max(clip.sourceTotalDuration, length)
      const placementMaxDuration = Math.max(clip.placementMaxDuration, length)
      return [
        {
          ...clip,
          timelineStart,
          timelineDuration: length,
          sourceDuration: length,
          sourceTotalDuration,
          placementMaxDuration,
        },
      ]
    })
    end = Math.max(end, ...clips.map(clipEnd))
    if (clips.length === track.clips.length && clips.every((clip, index) => clip === track.clips[index])) return track
    changed = true
    return { ...track, clips }
  })
  return changed ? { ...project, tracks, duration: end } : project
}
