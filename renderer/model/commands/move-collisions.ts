import type { MixClip } from '../../../common/records/mix-project'
import { clipEnd, clipsOverlapOnTrack } from '../document/lookup'
import { isFreeTextTrack } from '../document/track-rules'
import { overlapsWithinSlot } from '../slots/placement'
import type { Move } from './move'

/** Later copies make room for a longer one, earlier ones don't. */
const coversEarlierCopy = ({ target, clip, before }: Move): boolean =>
  clip.timelineStart < before.timelineStart &&
  target.clips.some(
    (other) =>
      other.kind === clip.kind && other.timelineStart < before.timelineStart && clipEnd(other) > clip.timelineStart,
  )

/**
 * Whether the clip can't stay where it was moved or trimmed to. Free texts may be moved over each other, subtitles have
 * found their place before.
 */
export function collides(move: Move): boolean {
  const { draft, target, clip, isTrim, isPlacement } = move
  const overlaps = (kinds?: MixClip['kind'][]) =>
    clipsOverlapOnTrack(target, clip.id, clip.timelineStart, clip.timelineDuration, kinds)
  switch (target.kind) {
    case 'video':
      return overlapsWithinSlot(draft, target, clip)
    case 'voice':
    case 'bgm':
    case 'sticker':
      return overlaps()
    case 'text':
      return isFreeTextTrack(target) && !isPlacement && overlaps()
    case 'edit':
      if (isTrim) return clip.kind !== 'text' && coversEarlierCopy(move)
      return clip.kind !== 'text' && overlaps([clip.kind])
    default:
      return false
  }
}
