import type { MixProject } from '../../../common/records/mix-project'
import { moveClip } from '../../model/commands/move-clip'
import { joinsSlotAt } from '../../model/commands/move-clips'
import { type ClipPlace, findClip, storyboardSlotById } from '../../model/document/lookup'

/** Makes a video a candidate of another slot; the very same project when that one is full on its track. */
export function moveToSlot(project: MixProject, { clip, track }: ClipPlace, slotId: string): MixProject {
  const tick = storyboardSlotById(project, slotId)?.timelineStart
  if (tick === undefined) return project
  const moved = moveClip(project, clip.id, track.id, track.id, { timelineStart: tick }, tick)
  return joinsSlotAt(project, findClip(moved, clip.id)?.clip, tick) ? moved : project
}
