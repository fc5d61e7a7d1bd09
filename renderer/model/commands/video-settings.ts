import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { clampClipSpeed } from '../document/clip-values'
import { clipEnd, compareClips, findClip, speedOf, storyboardSlotById } from '../document/lookup'
import { isCompositeLane } from '../document/track-rules'
import { noteSourceStarts } from '../slots/edit-sources'
import { MIN_CLIP_TICKS } from '../units/time'
import { coverClips, edit, setPlacementLimit } from './edit'
import { resyncEditCopies, setVolume } from './edit-copies'

export interface ClipSettingsPatch {
  /** From 0 to 100. */
  volume?: number
  speed?: number
}
export type SettingsScope = 'clip' | 'track' | 'storyboard' | 'all'

export interface ClipTarget {
  trackId: string
  clipId: string
}

const videoTargets = (project: MixProject, isMeant: (clip: MixClip, track: MixTrack) => boolean): ClipTarget[] =>
  project.tracks
    .filter((track) => track.kind === 'video' && !track.locked)
    .flatMap((track) =>
      track.clips
        .filter((clip) => clip.kind === 'video' && isMeant(clip, track))
        .map((clip) => ({ trackId: track.id, clipId: clip.id })),
    )

/** Volume and speed of a video clip, or of all visible ones of its track, its slot or the project. */
export function updateVideoSettings(
  project: MixProject,
  clipId: string,
  patch: ClipSettingsPatch,
  scope: SettingsScope = 'clip',
): MixProject {
  const place = findClip(project, clipId)
  if (place?.clip.kind !== 'video' || place.track.kind !== 'video') return project
  const isInScope = (clip: MixClip, track: MixTrack) => {
    if (scope === 'clip') return clip.id === clipId
    if (clip.storyboardHidden) return false
    if (scope === 'track') return track.id === place.track.id
    return scope === 'all' || clip.storyboardClipId === place.clip.storyboardClipId
  }
  return applyVideoSettings(project, videoTargets(project, isInScope), patch)
}

export function applyVideoSettingsToClips(
  project: MixProject,
  clipIds: readonly string[],
  patch: ClipSettingsPatch,
): MixProject {
  const ids = new Set(clipIds)
  return applyVideoSettings(
    project,
    videoTargets(project, (clip) => ids.has(clip.id)),
    patch,
  )
}

export const applyVideoSettings = (
  project: MixProject,
  targets: readonly ClipTarget[],
  { volume, speed }: ClipSettingsPatch,
): MixProject =>
  edit(project, (draft) => {
    const ids = new Set(targets.map((target) => target.clipId))
    for (const track of draft.tracks.filter((candidate) => candidate.kind === 'video' && !candidate.locked)) {
      // In time order, since a clip moves those behind it.
      const clips = track.clips.filter((clip) => ids.has(clip.id) && clip.kind === 'video').sort(compareClips)
      for (const clip of clips) {
        if (volume !== undefined) setVolume(draft, clip, volume)
        if (speed !== undefined && clampClipSpeed(speed) !== speedOf(clip)) {
          setVideoSpeed(draft, track, clip, clampClipSpeed(speed))
          resyncEditCopies(draft, clip)
        }
      }
      coverClips(draft, clips)
    }
    noteSourceStarts(draft)
    return ids.size > 0
  })

function setVideoSpeed(draft: MixProject, track: MixTrack, clip: MixClip, speed: number): void {
  const oldEnd = clipEnd(clip)
  const slot = storyboardSlotById(draft, clip.storyboardClipId)
  const room = slot ? clipEnd(slot) - clip.timelineStart : Number.POSITIVE_INFINITY
  const played = Math.round(Math.max(1, clip.sourceDuration || clip.timelineDuration) / speed)
  const shortest = isCompositeLane(track) ? MIN_CLIP_TICKS : 1
  const growth = Math.max(shortest, Math.min(room, played)) - clip.timelineDuration
  clip.speed = speed
  clip.timelineDuration += growth
  setPlacementLimit(clip, clip.timelineDuration)
  if (growth === 0) return
  const behind = track.clips.filter(
    (other) =>
      other !== clip &&
      other.kind === 'video' &&
      other.storyboardClipId === clip.storyboardClipId &&
      other.timelineStart >= oldEnd,
  )
  if (!isCompositeLane(track)) {
    for (const other of behind) other.timelineStart = Math.max(clipEnd(clip), other.timelineStart + growth)
    return
  }
  // Overlaid videos stand where the user put them, and only make room.
  let cursor = clipEnd(clip)
  for (const other of behind.sort(compareClips)) {
    other.timelineStart = Math.max(cursor, other.timelineStart)
    cursor = clipEnd(other)
  }
}
