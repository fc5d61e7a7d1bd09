import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { clipEnd, storyboardSlotById } from '../document/lookup'
import { closeEditGapAfter, pushEditClipsAfter, writeBackEditClip } from '../edit-track/write-back'
import { settleEditSources } from '../slots/settle-edit-sources'
import type { Move } from './move'

/** No film has what starts outside its slot. */
function leavesSlot(draft: MixProject, editTrack: MixTrack, { clip, before }: Move): boolean {
  const slot = storyboardSlotById(draft, clip.storyboardClipId)
  if (!slot || clip.kind === 'video') return false
  const isBefore = clip.timelineStart < Math.min(slot.timelineStart, before.timelineStart)
  return (
    isBefore ||
    editTrack.clips.some(
      (copy) => copy.kind === clip.kind && copy.storyboardClipId === slot.id && copy.timelineStart >= clipEnd(slot),
    )
  )
}

/**
 * A copy on the edit track was moved or trimmed: its source takes the change, and later copies follow. False when that
 * drives voice or texts out of their slot.
 */
export function settleEditCopy(move: Move): boolean {
  const { draft, source: editTrack, clip, before, patch, isTrim } = move
  writeBackEditClip(draft, before, clip)
  const isText = clip.kind === 'text'
  if (!isTrim) {
    if (isText) pushEditClipsAfter(draft, editTrack, clip, before.timelineStart)
  } else if (!isText || patch.timelineStart === undefined) {
    pushEditClipsAfter(draft, editTrack, clip, clipEnd(before))
    closeEditGapAfter(draft, editTrack, clip, clipEnd(before))
  }
  if (leavesSlot(draft, editTrack, move)) return false
  settleEditSources(draft, clip.storyboardClipId, clip.kind)
  return true
}
