import type { MixClip, MixClipKind } from '../../../common/records/mix-project'
import { secondsToTicks } from '../document/time'

export function makeClip(
  id: string,
  kind: MixClipKind,
  name: string,
  startSeconds: number,
  lengthSeconds: number,
  color: string,
  fields: Partial<MixClip> = {},
): MixClip {
  const length = secondsToTicks(lengthSeconds)
  return {
    id,
    assetId: `asset-${id}`,
    kind,
    name,
    timelineStart: secondsToTicks(startSeconds),
    timelineDuration: length,
    sourceStart: 0,
    sourceDuration: length,
    sourceTotalDuration: length,
    placementMaxDuration: length,
    color,
    ...fields,
  }
}
