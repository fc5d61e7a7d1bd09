// Order, names and drop targets of the video and music tracks. All passes change the working copy.
import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { freeId, idStamp } from '../document/ids'
import { isOrdinaryVideoTrack } from '../document/track-rules'
import { clampEditVoiceMirrors } from '../edit-track/write-back'
import {
  heightFor,
  MUSIC_DROP_HINT,
  makeMusicDropTarget,
  makeVideoDropTarget,
  NEW_VIDEO_DROP_HINT,
  trackIdsOf,
  VIDEO_DROP_HINT,
  VIDEO_DROP_TARGET_ID,
} from './make-track'
import { fixSubtitleOverlaps } from './repairs'

const isMusicTrack = (track: MixTrack): boolean => track.kind === 'bgm'

function becomeOrdinary(track: MixTrack): void {
  if (!track.acceptsDrop) return
  track.acceptsDrop = false
  delete track.helperText
}

/** Tracks that keep their names, such as the task's own video, stand below the numbered ones. */
export function preserveNameLast(tracks: MixTrack[]): MixTrack[] {
  const kept = tracks.filter((track) => track.preserveName)
  return kept.length > 0 ? [...tracks.filter((track) => !track.preserveName), ...kept] : tracks
}

/** Puts the tracks of one family, as a block, where the first of them stands. */
function replaceBlock(project: MixProject, belongs: (track: MixTrack) => boolean, block: readonly MixTrack[]): void {
  const index = project.tracks.findIndex(belongs)
  const others = project.tracks.filter((track) => !belongs(track))
  others.splice(project.tracks.slice(0, index).filter((track) => !belongs(track)).length, 0, ...block)
  project.tracks = others
}

export function orderVideoTracks(project: MixProject): void {
  const videos = project.tracks.filter(isOrdinaryVideoTrack)
  if (videos.some((track) => track.preserveName)) {
    replaceBlock(project, isOrdinaryVideoTrack, preserveNameLast(videos))
  }
}

/** The drop target that took a clip becomes an ordinary track, with a new drop target above it. */
export function promoteVideoDropTarget(project: MixProject, track: MixTrack): void {
  if (!track.acceptsDrop) return
  const dropTarget: MixTrack = { ...track, name: '拖入视频', helperText: NEW_VIDEO_DROP_HINT, clips: [] }
  track.id = `video-${idStamp()}`
  dropTarget.id = freeId(VIDEO_DROP_TARGET_ID, trackIdsOf(project))
  becomeOrdinary(track)
  track.name = `视频 ${project.tracks.filter((other) => isOrdinaryVideoTrack(other) && !other.acceptsDrop).length}`
  project.tracks.splice(project.tracks.indexOf(track), 0, dropTarget)
}

const isEmptyDropTarget = (track: MixTrack): boolean => track.acceptsDrop && track.clips.length === 0

function nextMusicTrackId(project: MixProject): string {
  const numbers = project.tracks.map((track) => Number(/^bgm-(\d+)$/.exec(track.id)?.[1] ?? 0))
  return `bgm-${Math.max(0, ...numbers) + 1}`
}

/** The music track that took a clip becomes an ordinary one, and one empty drop target stands at the end. */
export function promoteBgmDropTarget(project: MixProject, track: MixTrack): void {
  becomeOrdinary(track)
  const height = heightFor(project, 'musicDropTarget')
  const dropTarget = project.tracks.find((other) => isMusicTrack(other) && isEmptyDropTarget(other))
  if (dropTarget) dropTarget.height = height
  project.tracks = project.tracks.filter((other) => other !== dropTarget)
  project.tracks.push(dropTarget ?? makeMusicDropTarget(nextMusicTrackId(project), height))
}

/** Drop targets of earlier versions, and music tracks called "背景音乐". */
export function renameLegacyBgmTracks(project: MixProject): void {
  for (const track of project.tracks.filter(isMusicTrack)) {
    track.name = track.acceptsDrop ? '拖入音频' : track.name.replace(/^背景音乐/, '音频')
  }
}

function layOutVideoTracks(project: MixProject): void {
  const videos = project.tracks.filter(isOrdinaryVideoTrack)
  const first = videos[0]
  if (!first) return
  const used = preserveNameLast(videos.filter((track) => track.clips.length > 0))
  let number = used.filter((track) => !track.preserveName).length
  for (const track of used) {
    becomeOrdinary(track)
    if (!track.preserveName) track.name = `视频 ${number--}`
  }
  const dropTarget =
    videos.find(isEmptyDropTarget) ??
    makeVideoDropTarget(VIDEO_DROP_HINT, freeId(VIDEO_DROP_TARGET_ID, trackIdsOf(project)), first.height)
  dropTarget.name = '拖入视频'
  dropTarget.helperText = VIDEO_DROP_HINT
  replaceBlock(project, isOrdinaryVideoTrack, [dropTarget, ...used])
}

function layOutMusicTracks(project: MixProject): void {
  const music = project.tracks.filter(isMusicTrack)
  if (music.length === 0) return
  const used = preserveNameLast(music.filter((track) => track.clips.length > 0))
  used.forEach((track, index) => {
    becomeOrdinary(track)
    track.name = `音频 ${index + 1}`
    track.height = heightFor(project, 'music')
  })
  const dropTarget =
    music.find(isEmptyDropTarget) ?? makeMusicDropTarget(freeId('bgm-drop-target', trackIdsOf(project)))
  dropTarget.name = '拖入音频'
  dropTarget.helperText = MUSIC_DROP_HINT
  dropTarget.height = heightFor(project, 'musicDropTarget')
  replaceBlock(project, isMusicTrack, [...used, dropTarget])
}

/** No candidate claims a shorter source than any other candidate reaches into. */
function levelSourceLengths(project: MixProject): void {
  const clips = project.tracks
    .filter(isOrdinaryVideoTrack)
    .flatMap((track) => track.clips)
    .filter((clip) => clip.kind === 'video')
  const longest = clips.reduce((end, clip) => Math.max(end, clip.sourceStart + Math.max(0, clip.sourceDuration)), 0)
  for (const clip of clips) clip.sourceTotalDuration = Math.max(clip.sourceTotalDuration, longest)
}

/** What every command ends with that adds, fills, empties or removes tracks. */
export function normalizeTrackLayout(project: MixProject): void {
  layOutVideoTracks(project)
  layOutMusicTracks(project)
  levelSourceLengths(project)
  fixSubtitleOverlaps(project)
  clampEditVoiceMirrors(project)
}

/** A video or edit track counts as muted exactly when all its video clips are. */
export function syncTrackMutedFromClips(track: MixTrack): void {
  const videos = track.clips.filter((clip) => clip.kind === 'video')
  if ((track.kind !== 'video' && track.kind !== 'edit') || videos.length === 0) return
  track.muted = videos.every((clip) => clip.audioMuted)
}
