// The shown variant, shot by shot.

import type { CSSProperties } from 'react'
import { twoDigits } from '../../../../common/numbers'
import type { MixProject } from '../../../../common/records/mix-project'
import type { PreviewVariant, VariantSegment } from '../../../../common/records/variant'
import type { Translate } from '../../../i18n/locale'
import { formatClock } from '../../../library/material/format'
import { slotsOf } from '../../../model/document/lookup'
import { materialCoverKey, variantCoverSprite } from '../../../playback/variant-player/variant-cover'

/**
 * One line of the structure list. It has either coverUrl or coverSprite, never both. Times are in
 * seconds from the start of the variant.
 */
export interface StructureRow {
  key: string
  label: string
  title: string
  startSeconds: number
  durationSeconds: number
  coverUrl?: string
  coverSprite?: CSSProperties
  storyboardClipId?: string
  materialId: string
  mediaUrl: string
  /** Places in the variant of all segments of the shot. */
  segmentIndexes: number[]
}

/**
 * Running totals for one shot; first supplies the material and cover of its row.
 */
interface Shot {
  first: VariantSegment
  startSeconds: number
  durationSeconds: number
  segmentIndexes: number[]
}

/** Segments without a shot stand for themselves. */
function shotsOf(segments: readonly VariantSegment[]): Shot[] {
  const shots = new Map<string | number, Shot>()
  let startSeconds = 0
  for (const [index, segment] of segments.entries()) {
    // Shot ids are strings and positions are numbers, so the two kinds of key cannot clash in the
    // Map.
    const key = segment.storyboardClipId || index
    // The start is fixed by the first segment of a shot, later ones only add to its duration.
    // Segments of 2 s and 1 s in shot "a", then 3 s without a shot, give one row from 0 lasting 3
    // s and another from 3 lasting 3 s.
    const shot = shots.get(key) ?? { first: segment, startSeconds, durationSeconds: 0, segmentIndexes: [] }
    shot.durationSeconds += segment.durationSeconds
    shot.segmentIndexes.push(index)
    shots.set(key, shot)
    startSeconds += segment.durationSeconds
  }
  return [...shots.values()]
}

export function structureRows(
  { index, segments, combination }: PreviewVariant,
  project: MixProject | undefined,
  covers: ReadonlyMap<string, string>,
  t: Translate,
): StructureRow[] {
  const slots = project ? slotsOf(project) : []
  let slotOrder = 0
  return shotsOf(segments).map(({ first, segmentIndexes, ...times }): StructureRow => {
    const { storyboardClipId, materialId, url, sourceStart, thumbnailUrl } = first
    const [position = 0] = segmentIndexes
    // Slots are numbered from 1, and a shot that is not found gives 0, which makes the next line
    // use the segment's position instead.
    const slotNumber = slots.findIndex(({ id }) => id === storyboardClipId) + 1
    const storyboard = twoDigits(slotNumber || position + 1)
    // Rows with a shot take the next entry of videoIndexes in order of appearance, the others the
    // entry at their segment position. Entries count from 0: a 2 is shown as candidate 3, and a
    // missing entry or combination as candidate 1.
    const candidate = (combination?.videoIndexes[storyboardClipId ? slotOrder++ : position] ?? 0) + 1
    // A cover found for this material, variant and source start wins over the segment's thumbnail;
    // with neither, the row gets a sprite.
    const coverUrl = covers.get(materialCoverKey(materialId, index, sourceStart)) || thumbnailUrl
    return {
      ...times,
      key: `${materialId}-${position}`,
      label: t('mixPreview.structure.label', { storyboard, candidate: twoDigits(candidate), part: '' }),
      title: t('mixPreview.structure.rowTitle', {
        storyboard,
        candidate,
        part: '',
        time: formatClock(times.startSeconds),
        material: materialId,
      }),
      ...(coverUrl ? { coverUrl } : { coverSprite: variantCoverSprite(first, index) }),
      storyboardClipId,
      materialId,
      mediaUrl: url,
      segmentIndexes,
    }
  })
}
