import type { MixClip } from '../../../common/records/mix-project'
import { clipEnd, clipsOverlapOnTrack } from '../document/lookup'
import { isFreeTextTrack } from '../document/track-rules'
import { slotCandidates } from '../slots/packing'
import { overlapsWithinSlot } from '../slots/placement'
import type { Move } from './move'

const contains = (outer: MixClip, inner: MixClip): boolean =>
  outer.timelineStart <= inner.timelineStart && clipEnd(outer) >= clipEnd(inner)

/** Of overlapping subtitles the later one starts behind the earlier: nothing would be left of one that lies inside another. */
function buriesSubtitle({ target, clip }: Move): boolean {
  const others = slotCandidates(target, clip.storyboardClipId ?? '', clip.id).filter((other) => other.kind === 'text')
  // On the edit track later texts make room.
  const isPushing = target.kind === 'edit'
  return others.some((other) => contains(other, clip) || (!isPushing && contains(clip, other)))
}

/** Later copies make room for a longer one, earlier ones don't. */
const coversEarlierCopy = ({ target, clip, before }: Move): boolean =>
  clip.timelineStart < before.timelineStart &&
  target.clips.some(
    (other) =>
      other.kind === clip.kind && other.timelineStart < before.timelineStart && clipEnd(other) > clip.timelineStart,
  )

/** Whether the clip can't stay where it was moved or trimmed to. Free texts may be moved over each other. */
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
      return isFreeTextTrack(target) ? !isPlacement && overlaps() : buriesSubtitle(move)
    case 'edit':
      if (isTrim) return clip.kind !== 'text' && coversEarlierCopy(move)
      return clip.kind === 'text' ? buriesSubtitle(move) : overlaps([clip.kind])
    default:
      return false
  }
}
