import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { moveClip } from '../../model/commands/move-clip'
import { joinsSlotAt } from '../../model/commands/move-clips'
import { type ClipPlace, findClip, storyboardSlotById } from '../../model/document/lookup'
import { isOrdinaryVideoTrack } from '../../model/document/track-rules'

/** Its own track, then the lowest free one. The drop target, which stands above all, always has room. */
const tracksFor = ({ tracks }: MixProject, own: MixTrack): MixTrack[] => [
  own,
  ...tracks
    .filter((track) => isOrdinaryVideoTrack(track) && track.visible && !track.locked && !track.preserveName)
    .filter((track) => track !== own)
    .reverse(),
]

/** Makes a video a candidate of another slot. A slot is full on a track as soon as one video fills it. */
export function moveToSlot(project: MixProject, { clip, track }: ClipPlace, slotId: string): MixProject {
  const tick = storyboardSlotById(project, slotId)?.timelineStart
  if (tick === undefined) return project
  for (const target of tracksFor(project, track)) {
    const moved = moveClip(project, clip.id, track.id, target.id, { timelineStart: tick }, tick)
    if (moved !== project && joinsSlotAt(project, findClip(moved, clip.id)?.clip, tick)) return moved
  }
  return project
}
