// The shot on the edit track, which the preview shows alone for as long as the user stays in it.
import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { clipEnd, editTrackOf, storyboardSlotById } from '../../model/document/lookup'

/** Which shot that is, and where it begins. */
export function openShotOf(project: MixProject): string {
  const slot = storyboardSlotById(project, editTrackOf(project)?.clips[0]?.storyboardClipId)
  return slot ? `${slot.id} ${slot.timelineStart}` : ''
}

export function isOutsideOpenShot(project: MixProject, tick: number, comesFromElsewhere: boolean): boolean {
  const clips = editTrackOf(project)?.clips ?? []
  const isIn = (clip: MixClip) => {
    // Where a shot ends the next one begins: whoever comes from elsewhere means that one, also under a longer copy.
    const slot = comesFromElsewhere && storyboardSlotById(project, clip.storyboardClipId)
    const isBeforeEnd = slot ? tick < Math.min(clipEnd(slot), clipEnd(clip)) : tick <= clipEnd(clip)
    return clip.timelineStart <= tick && isBeforeEnd
  }
  return clips.length > 0 && !clips.some(isIn)
}
