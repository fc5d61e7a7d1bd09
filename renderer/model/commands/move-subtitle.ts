// A moved subtitle keeps its length and stops at the others of its slot. It never squeezes one, nor is it squeezed.
import type { MixClip, StoryboardSlot } from '../../../common/records/mix-project'
import { clipEnd, compareClips, storyboardSlotById } from '../document/lookup'
import { slotCandidates } from '../slots/packing'
import type { Move } from './move'

/** The start nearest to the clip's own where it overlaps none of the others. */
function nearestFreeStart(clip: MixClip, others: readonly MixClip[], slot: StoryboardSlot): number | undefined {
  const starts: number[] = []
  let from = slot.timelineStart
  for (const until of [...others.map((other) => other.timelineStart), clipEnd(slot)]) {
    const latest = until - clip.timelineDuration
    if (latest >= from) starts.push(Math.min(Math.max(clip.timelineStart, from), latest))
    from = Math.max(from, ...others.filter((other) => other.timelineStart <= until).map(clipEnd))
  }
  const distance = (start: number) => Math.abs(start - clip.timelineStart)
  return starts.sort((a, b) => distance(a) - distance(b))[0]
}

/** On the edit track later texts make room, earlier ones don't. */
function startBehindEarlier(clip: MixClip, others: readonly MixClip[], slot: StoryboardSlot): number | undefined {
  const earlier = others.filter((other) => other.timelineStart <= clip.timelineStart)
  const start = Math.max(clip.timelineStart, ...earlier.map(clipEnd))
  return start + clip.timelineDuration <= clipEnd(slot) ? start : undefined
}

/** False when there is no room for it. */
export function placeSubtitle({ draft, target, clip }: Pick<Move, 'draft' | 'target' | 'clip'>): boolean {
  const slot = storyboardSlotById(draft, clip.storyboardClipId)
  if (!slot) return true
  const others = slotCandidates(target, slot.id, clip.id).filter((other) => other.kind === 'text')
  const startOf = target.kind === 'edit' ? startBehindEarlier : nearestFreeStart
  const start = startOf(clip, others.sort(compareClips), slot)
  if (start !== undefined) clip.timelineStart = start
  return start !== undefined
}
