// The edit track shows copies of a slot's clips. These passes carry changes from source to copy and back; all of them
// change the working copy they are given.
import { clamp } from '../../../common/numbers'
import type { MixClip, MixClipKind, MixProject, MixTrack } from '../../../common/records/mix-project'
import {
  clipEnd,
  clipPlaces,
  compareClips,
  editTrackOf,
  findClip,
  speedOf,
  storyboardSlotById,
} from '../document/lookup'

const editTracksOf = (project: MixProject): MixTrack[] => project.tracks.filter((track) => track.kind === 'edit')

/** The clip that a copy on the edit track stands for, as long as it exists elsewhere. */
export function editSourceOf(project: MixProject, clipId: string): string | undefined {
  const place = findClip(project, clipId)
  if (place?.track.kind !== 'edit') return undefined
  const sourceId = place.clip.editSourceClipId || place.clip.editSourceRootClipId
  const source = sourceId === clipId ? undefined : findClip(project, sourceId)
  return source && source.track.kind !== 'edit' ? source.clip.id : undefined
}

export function syncEditMirrors(project: MixProject, source: MixClip): void {
  for (const mirror of editTrackOf(project)?.clips ?? []) {
    if (mirror.editSourceClipId !== source.id) continue
    mirror.timelineStart = source.timelineStart
    mirror.timelineDuration = source.timelineDuration
    mirror.sourceStart = source.sourceStart
    mirror.sourceDuration = source.sourceDuration
    mirror.sourceTotalDuration = Math.max(mirror.sourceTotalDuration, source.sourceStart + source.sourceDuration)
    mirror.editSourceTimelineStart = source.timelineStart
    for (const field of ['speed', 'volume'] as const) {
      if (source[field] === undefined) delete mirror[field]
      else mirror[field] = source[field]
    }
  }
}

/** The clip that a copy passes its changes to. */
export function sourceOfMirror(project: MixProject, mirror: MixClip): MixClip | undefined {
  if (mirror.editSourceClipId) {
    const place = findClip(project, mirror.editSourceClipId)
    return place?.track.kind === mirror.kind ? place.clip : undefined
  }
  return project.tracks
    .filter((track) => track.kind === mirror.kind)
    .flatMap((track) => track.clips)
    .find(
      (clip) =>
        clip.assetId === mirror.assetId &&
        clip.storyboardClipId === mirror.storyboardClipId &&
        clip.timelineStart === mirror.timelineStart &&
        clip.sourceStart === mirror.sourceStart,
    )
}

/** After a copy on the edit track was moved or trimmed: its source takes the change, held inside its slot. */
export function writeBackEditClip(project: MixProject, before: MixClip, after: MixClip): void {
  if (after.kind !== 'video' && after.kind !== 'voice' && after.kind !== 'text') return
  const source = sourceOfMirror(project, before)
  if (!source) return
  const slot = storyboardSlotById(project, source.storyboardClipId)
  let start = after.timelineStart
  let length = after.timelineDuration
  if (slot) {
    const slotEnd = clipEnd(slot)
    start = clamp(start, slot.timelineStart, slotEnd - 1)
    if (after.kind !== 'video') {
      const shown = length - Math.max(0, start - after.timelineStart)
      length = Math.max(1, Math.min(shown, slotEnd - start))
    }
  }
  source.timelineStart = start
  source.timelineDuration = length
  source.sourceStart = after.sourceStart
  source.sourceDuration = Math.max(1, Math.round(length * speedOf(after)))
  source.placementMaxDuration = Math.max(1, source.placementMaxDuration, after.placementMaxDuration, length)
  source.trimmedDuration = length
  source.storyboardHidden = false
  if (after.editSourceClipId) after.editSourceTimelineStart = start
}

function moveMirror(project: MixProject, mirror: MixClip, start: number): void {
  if (mirror.timelineStart === start) return
  const before = { ...mirror }
  mirror.timelineStart = start
  if (mirror.editSourceClipId) mirror.editSourceTimelineStart = start
  writeBackEditClip(project, before, mirror)
}

/** Lays the copies of one slot and kind end to end from the slot's start. */
export function packEditSlotClips(
  project: MixProject,
  editTrackId: string,
  slotId: string | undefined,
  kind: MixClipKind,
): MixProject {
  const track = project.tracks.find((candidate) => candidate.id === editTrackId && candidate.kind === 'edit')
  if (!track || !slotId) return project
  const clips = track.clips.filter((clip) => clip.storyboardClipId === slotId && clip.kind === kind).sort(compareClips)
  let cursor = storyboardSlotById(project, slotId)?.timelineStart ?? clips[0]?.timelineStart ?? 0
  for (const clip of clips) {
    moveMirror(project, clip, cursor)
    cursor = clipEnd(clip)
  }
  return project
}

/** Copies of one kind and slot; those of other slots, such as a subtitle added there, are none of their business. */
const laterClipsOfKind = (track: MixTrack, clip: MixClip): MixClip[] =>
  track.clips
    .filter((other) => other.id !== clip.id && other.kind === clip.kind && other.timelineStart >= clip.timelineStart)
    .filter((other) => other.storyboardClipId === clip.storyboardClipId)
    .sort(compareClips)

/** After a clip of the edit track grew: later clips of its kind that it now covers move right. */
export function pushEditClipsAfter(project: MixProject, track: MixTrack, clip: MixClip, endBefore: number): void {
  if (clipEnd(clip) <= endBefore) return
  let cursor = clipEnd(clip)
  for (const other of laterClipsOfKind(track, clip)) {
    if (other.timelineStart < cursor) moveMirror(project, other, cursor)
    cursor = clipEnd(other)
  }
  project.duration = Math.max(project.duration, cursor)
}

/** After a clip of the edit track shrank: later clips of its kind close up behind it. */
export function closeEditGapAfter(project: MixProject, track: MixTrack, clip: MixClip, endBefore: number): void {
  if (clipEnd(clip) >= endBefore) return
  let cursor = clipEnd(clip)
  for (const other of laterClipsOfKind(track, clip)) {
    moveMirror(project, other, cursor)
    cursor = clipEnd(other)
  }
}

const rootOf = (mirror: MixClip): string | undefined => mirror.editSourceRootClipId || mirror.editSourceClipId

/** Removes the copies that no longer match their source's track, slot and start, with the whole chain they belong to. */
export function dropStaleEditMirrors(project: MixProject, sourceClipId: string): void {
  const editTracks = editTracksOf(project)
  const mirrors = editTracks.flatMap((track) => track.clips).filter((clip) => clip.editSourceClipId === sourceClipId)
  const source = mirrors.length > 0 ? findClip(project, sourceClipId) : undefined
  if (!source) return
  const stale = mirrors.filter(
    (mirror) =>
      mirror.editSourceTrackId !== source.track.id ||
      mirror.storyboardClipId !== source.clip.storyboardClipId ||
      mirror.editSourceTimelineStart !== source.clip.timelineStart,
  )
  if (stale.length === 0) return
  const roots = new Set(stale.map(rootOf))
  for (const track of editTracks) {
    track.clips = track.clips.filter((clip) => !rootOf(clip) || !roots.has(rootOf(clip)))
  }
}

/** A voice copy never claims a longer source than the voice clip it stands for. */
export function clampEditVoiceMirrors(project: MixProject): void {
  const mirrors = editTrackOf(project)?.clips.filter((clip) => clip.kind === 'voice' && clip.editSourceClipId) ?? []
  if (mirrors.length === 0) return
  const places = clipPlaces(
    project,
    mirrors.map((mirror) => mirror.editSourceClipId),
  )
  for (const mirror of mirrors) {
    const source = places.get(mirror.editSourceClipId ?? '')?.clip
    if (source?.kind !== 'voice') continue
    mirror.sourceTotalDuration = Math.min(mirror.sourceTotalDuration, source.sourceTotalDuration)
  }
}
