import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'

/** Runs over every field of every clip after each command, hence the plain loops. */
export function sameValue(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false
  let fields = 0
  for (const field in a) {
    if (!sameValue(a[field as never], b[field as never])) return false
    fields++
  }
  for (const _ in b) fields--
  return fields === 0
}

const sameList = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((item, index) => item === b[index])

/**
 * Commands copy every clip, though an edit touches few. This gives the new document the old records wherever they are
 * equal, so that drawn rows stay as they are and undo steps share what they have in common. Without any difference it
 * answers the old document itself.
 */
export function shareUnchanged(before: MixProject, after: MixProject): MixProject {
  if (before === after) return before
  const oldTracks = new Map(before.tracks.map((track) => [track.id, track]))
  const tracks = after.tracks.map((track) => shareTrack(oldTracks.get(track.id), track))
  const shared = { ...after, tracks: sameList(before.tracks, tracks) ? before.tracks : tracks }
  return sameValue(before, shared) ? before : shared
}

function shareTrack(before: MixTrack | undefined, after: MixTrack): MixTrack {
  if (!before) return after
  const oldClips = new Map(before.clips.map((clip) => [clip.id, clip]))
  const clips = after.clips.map((clip): MixClip => {
    const old = oldClips.get(clip.id)
    return old && sameValue(old, clip) ? old : clip
  })
  const shared = { ...after, clips: sameList(before.clips, clips) ? before.clips : clips }
  return sameValue(before, shared) ? before : shared
}
