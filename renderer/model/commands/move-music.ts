import { clipEnd } from '../document/lookup'
import { swapClipAtDrop } from '../tracks/swap-clips'
import { dropTick, type Move } from './move'

/**
 * Music dropped onto another clip changes places with it on its own track; on another track the two tracks change
 * places. False when there is nothing under the drop.
 */
export function swapMusic(move: Move): boolean {
  const { draft, source, target, clip } = move
  const tick = dropTick(move)
  if (source === target) return !!swapClipAtDrop(draft, source, clip.id, tick)
  if (!target.clips.some((other) => other.timelineStart <= tick && tick < clipEnd(other))) return false
  draft.tracks = draft.tracks.map((track) => (track === source ? target : track === target ? source : track))
  return true
}
