import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { freeId } from '../document/ids'
import { clipsOverlapOnTrack } from '../document/lookup'
import { isStickerTrack } from '../document/track-rules'
import { heightFor, makeTrack, repairNamesAndIds, trackIdsOf } from './make-track'

export const MAX_STICKER_TRACKS = 7
const FIRST_ID = 'sticker-1'
const TRACK_NAME = '贴纸'

/** The new id joins `usedTrackIds`. */
export function newStickerTrack(project: MixProject, usedTrackIds: Set<string>): MixTrack {
  const id = freeId(FIRST_ID, usedTrackIds)
  usedTrackIds.add(id)
  return makeTrack(id, 'sticker', TRACK_NAME, heightFor(project, 'sticker'))
}

function insertAfterLastSticker(project: MixProject): MixTrack {
  const track = newStickerTrack(project, trackIdsOf(project))
  project.tracks.splice(project.tracks.findLastIndex(isStickerTrack) + 1, 0, track)
  return track
}

/** Changes the working copy: the sticker tracks in use and one empty one below them, or a single empty one. */
export function ensureStickerTracks(project: MixProject): void {
  const stickers = project.tracks.filter(isStickerTrack)
  const used = stickers.filter((track) => track.clips.length > 0)
  const kept = new Set(used.length > 0 ? used : stickers.slice(0, 1))
  const spareWanted = used.length > 0 && used.length < MAX_STICKER_TRACKS
  const below = project.tracks.findLastIndex(isStickerTrack)
  const tracks = project.tracks.map((track) => (isStickerTrack(track) && !kept.has(track) ? undefined : track))
  if (spareWanted) {
    const ids = new Set(tracks.flatMap((track) => track?.id ?? []))
    tracks.splice(below + 1, 0, newStickerTrack(project, ids))
  }
  project.tracks = tracks.filter((track) => track !== undefined)
}

/** Changes the working copy: sticker tracks named, with ids of their own, directly above the storyboard. */
export function normalizeStickerTracks(project: MixProject): void {
  if (!project.tracks.some(isStickerTrack)) insertAfterLastSticker(project)
  repairNamesAndIds(project, isStickerTrack, TRACK_NAME, FIRST_ID)
  const others = project.tracks.filter((track) => !isStickerTrack(track))
  const storyboard = others.findIndex((track) => track.kind === 'storyboard')
  others.splice(storyboard < 0 ? others.length : storyboard, 0, ...project.tracks.filter(isStickerTrack))
  project.tracks = others
  ensureStickerTracks(project)
}

/**
 * The track for a sticker: the preferred one or the first with room, else a new one in the working copy. With all tracks
 * in use it is one where the sticker overlaps others, and nothing when every track is locked.
 */
export function pickStickerTrack(
  project: MixProject,
  start: number,
  length: number,
  preferredTrackId?: string,
): MixTrack | undefined {
  const stickers = project.tracks.filter(isStickerTrack)
  const unlocked = stickers.filter((track) => !track.locked)
  const preferred = unlocked.find((track) => track.id === preferredTrackId)
  const hasRoom = (track: MixTrack) => !clipsOverlapOnTrack(track, undefined, start, length)
  if (preferred && hasRoom(preferred)) return preferred
  const free = unlocked.find(hasRoom)
  if (free) return free
  return stickers.length < MAX_STICKER_TRACKS ? insertAfterLastSticker(project) : (preferred ?? unlocked[0])
}
