import { clipEnd } from '../document/lookup'
import { settleEditSources } from '../slots/edit-sources'
import { closeEditGapAfter, pushEditClipsAfter, writeBackEditClip } from '../slots/mirrors'
import type { Move } from './move'

/** A copy on the edit track was moved or trimmed: its source takes the change, and later copies follow. */
export function settleEditCopy({ draft, source: editTrack, clip, before, patch, isTrim }: Move): void {
  writeBackEditClip(draft, before, clip)
  const isText = clip.kind === 'text'
  if (!isTrim) {
    if (isText) pushEditClipsAfter(draft, editTrack, clip, before.timelineStart)
  } else if (!isText || patch.timelineStart === undefined) {
    pushEditClipsAfter(draft, editTrack, clip, clipEnd(before))
    closeEditGapAfter(draft, editTrack, clip, clipEnd(before))
  }
  settleEditSources(draft, clip.storyboardClipId)
}
