// Library items dropped on the composite group; they take the first free place from the drop on.
import type { MaterialPayload } from '../../../common/material'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { COMPOSITE_VIDEO_DEFAULT_SCALE, VIDEO_TRANSFORM_DEFAULT } from '../../../common/video-look'
import { coverClips } from '../document/edit'
import { compareClips } from '../document/lookup'
import { DEFAULT_STICKER_SECONDS, MIN_CLIP_TICKS, secondsToTicks } from '../document/time'
import { isCompositeHeader, isCompositeVideoTrack } from '../document/track-rules'
import { firstFreeStart } from '../slots/placement'
import { syncCompositeOverlays } from '../tracks/composite-group'
import { clipOfMaterial, materialTicks, type NewClip } from './material-clip'

/** Adds a clip to its lane and opens the group, so that the user sees it. */
export function addToCompositeLane(draft: MixProject, lane: MixTrack, clip: MixClip): boolean {
  lane.clips.push(clip)
  lane.clips.sort(compareClips)
  const header = draft.tracks.find(isCompositeHeader)
  if (header) header.compositeCollapsed = false
  coverClips(draft, [clip])
  Object.assign(draft, syncCompositeOverlays(draft))
  return true
}

const TOP_RIGHT = { positionX: 72, positionY: 24, widthPercent: 22, rotation: 0, opacity: 1 }

/** On the lane for videos or on the one for stickers. */
export function dropOnCompositeLane(
  draft: MixProject,
  lane: MixTrack,
  item: MaterialPayload,
  tick: number,
  ids: NewClip,
): boolean {
  const isVideo = isCompositeVideoTrack(lane)
  const length = isVideo ? Math.max(MIN_CLIP_TICKS, materialTicks(item)) : secondsToTicks(DEFAULT_STICKER_SECONDS)
  const clip = clipOfMaterial(item, ids, firstFreeStart(lane.clips, tick, length), length)
  if (isVideo) clip.videoTransform = { ...VIDEO_TRANSFORM_DEFAULT, scale: COMPOSITE_VIDEO_DEFAULT_SCALE }
  else clip.stickerStyle = { ...TOP_RIGHT }
  return addToCompositeLane(draft, lane, clip)
}
