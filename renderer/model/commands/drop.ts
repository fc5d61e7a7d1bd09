// Library items dropped on a track.
import type { MaterialPayload } from '../../../common/material'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { coverClips, edit, tickOf } from '../document/edit'
import { clipEnd, clipsOverlapOnTrack, compareClips, findClip, trackById } from '../document/lookup'
import { TRACK_HEIGHTS } from '../document/track-height'
import {
  isCompositeLane,
  isOrdinaryVideoTrack,
  MATERIAL_KIND_TRACKS,
  trackAcceptsMaterialKind,
} from '../document/track-rules'
import { makeTrack } from '../tracks/make-track'
import { ensureStickerTracks } from '../tracks/sticker-tracks'
import { normalizeTrackLayout, promoteBgmDropTarget } from '../tracks/track-layout'
import { dropOnCompositeLane } from './drop-composite'
import { dropVideo } from './drop-video'
import { clipOfMaterial, type NewClip } from './material-clip'

/** The very same project means that the item finds no place there. */
export const dropMaterialPayload = (
  project: MixProject,
  trackId: string,
  item: MaterialPayload,
  tick: number,
  clipId: string,
  importOrder: number,
): MixProject => edit(project, (draft) => dropMaterial(draft, trackId, item, tickOf(tick), { id: clipId, importOrder }))

function dropMaterial(draft: MixProject, trackId: string, item: MaterialPayload, tick: number, ids: NewClip): boolean {
  const chosen = trackById(draft, trackId)
  if (!chosen || !ids.id || findClip(draft, ids.id) || !Object.hasOwn(MATERIAL_KIND_TRACKS, item.kind)) return false
  const isVideo = item.kind === 'materials'
  const track = isVideo && chosen.kind === 'storyboard' ? firstVideoTrack(draft) : chosen
  if (!track || !trackAcceptsMaterialKind(item.kind, track)) return false
  if (isCompositeLane(track)) return dropOnCompositeLane(draft, track, item, tick, ids)
  if (isVideo) return dropVideo(draft, track, item, tick, ids)
  const clip = clipOfMaterial(item, ids, tick)
  return item.kind === 'music' ? dropMusic(draft, track, clip) : dropSticker(draft, track, clip)
}

function firstVideoTrack({ tracks }: MixProject): MixTrack | undefined {
  const videos = tracks.filter(isOrdinaryVideoTrack)
  return videos.find((track) => track.acceptsDrop) ?? videos[0]
}

export function addClip(track: MixTrack, clip: MixClip): void {
  track.clips.push(clip)
  track.clips.sort(compareClips)
}

const isFree = (track: MixTrack, clip: MixClip): boolean =>
  !clipsOverlapOnTrack(track, clip.id, clip.timelineStart, clip.timelineDuration)

const newMusicTrack = (clipId: string): MixTrack =>
  makeTrack(`bgm-import-${clipId}`, 'bgm', '音频', TRACK_HEIGHTS.music)

/** Music that finds its place taken goes to the next free music track, else to one of its own. */
export function dropMusic(draft: MixProject, track: MixTrack, clip: MixClip): boolean {
  const music = draft.tracks.filter((other) => other.kind === 'bgm')
  let home = isFree(track, clip)
    ? track
    : music.find((other) => !other.acceptsDrop && !other.locked && isFree(other, clip))
  if (!home) {
    home = newMusicTrack(clip.id)
    const dropTarget = draft.tracks.findIndex((other) => other.kind === 'bgm' && other.acceptsDrop)
    draft.tracks.splice(dropTarget < 0 ? draft.tracks.length : dropTarget, 0, home)
  }
  addClip(home, clip)
  if (home.acceptsDrop) promoteBgmDropTarget(draft, home)
  coverClips(draft, [clip])
  normalizeTrackLayout(draft)
  return true
}

/** Stickers behind the drop move on; one that lies across it has to stay. */
function dropSticker(draft: MixProject, track: MixTrack, clip: MixClip): boolean {
  if (!isFree(track, clip)) {
    const start = clip.timelineStart
    if (track.clips.some((other) => other.timelineStart < start && clipEnd(other) > start)) return false
    const later = track.clips.filter((other) => other.timelineStart >= start)
    const push = clipEnd(clip) - Math.min(...later.map((other) => other.timelineStart))
    for (const other of later) other.timelineStart += push
  }
  addClip(track, clip)
  coverClips(draft, track.clips)
  normalizeTrackLayout(draft)
  ensureStickerTracks(draft)
  return true
}

/** Puts music on a new track above the others, from the start of the project. */
export const addMusicTrack = (
  project: MixProject,
  item: MaterialPayload,
  clipId: string,
  importOrder: number,
): MixProject =>
  edit(project, (draft) => {
    const first = draft.tracks.findIndex((track) => track.kind === 'bgm')
    if (item.kind !== 'music' || !item.file || first < 0 || !clipId || findClip(draft, clipId)) return false
    const track = newMusicTrack(clipId)
    draft.tracks.splice(first, 0, track)
    return dropMusic(draft, track, clipOfMaterial(item, { id: clipId, importOrder }, 0))
  })
