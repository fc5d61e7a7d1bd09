import type { MixClip, MixClipKind } from '../../../common/records/mix-project'
import { CLIP_COLORS, SLOT_COLOR } from './clip-defaults'

/** A clip that plays all of its source, in ticks. */
export const makeClip = (
  kind: MixClipKind,
  start: number,
  length: number,
  fields: Pick<MixClip, 'id' | 'name'> & Partial<MixClip>,
): MixClip => ({
  kind,
  assetId: fields.id,
  color: CLIP_COLORS[kind] ?? SLOT_COLOR,
  timelineStart: start,
  timelineDuration: length,
  sourceStart: 0,
  sourceDuration: length,
  sourceTotalDuration: length,
  placementMaxDuration: length,
  ...fields,
})
