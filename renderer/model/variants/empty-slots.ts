/*
 * Finds the storyboard slots that no visible ordinary video fills, and words a message that lists
 * them. Slots and videos come from the same copy without disabled clips, so a slot whose one video
 * is disabled counts as empty.
 */
import type { MixProject } from '../../../common/records/mix-project'
import { translate } from '../../i18n/translate'
import { withoutDisabledClips } from '../document/clone'
import { compareClips } from '../document/lookup'
import { isOrdinaryVideoTrack } from '../document/track-rules'

function slotsWithVideo(project: MixProject): Set<string | undefined> {
  const clips = project.tracks
    .filter((track) => isOrdinaryVideoTrack(track) && track.visible)
    .flatMap(({ clips }) => clips)
  const shown = clips.filter((clip) => clip.kind === 'video' && !!clip.mediaUrl && !clip.storyboardHidden)
  return new Set(shown.map((clip) => clip.storyboardClipId))
}

/** The numbers of slots without a video, as their names give them. */
export function emptyStoryboardNumbers(project: MixProject): number[] {
  const enabled = withoutDisabledClips(project)
  const slots = enabled.tracks.filter((track) => track.kind === 'storyboard').flatMap((track) => track.clips)
  const filled = slotsWithVideo(enabled)
  // Sorting has to come before numbering, since an unnumbered slot takes its place in the
  // timeline: the third slot yields 3 even when the first two are filled.
  return slots.sort(compareClips).flatMap((slot, index) => {
    if (filled.has(slot.id)) return []
    // A name such as "分镜 12" yields 12, wherever the slot stands.
    const named = /分镜\s*(\d+)/.exec(slot.name)?.[1]
    return [named ? Number(named) : index + 1]
  })
}

export function emptyStoryboardMessage(numbers: readonly number[]): string {
  const names = numbers.map((index) => translate('clipLabel.storyboardCompact', { index }))
  return translate('mixEdit.toast.emptyShots', { shots: names.join(translate('common.commaSep')) })
}
