// Which picture stands for a variant before anything of it is rendered.
import type { CSSProperties } from 'react'
import { COVER_FRAME_TIME_COUNT, coverFrameTimeFor } from '../../../common/cover-frame'
import { finiteOr } from '../../../common/numbers'
import type { PreviewVariant, VariantSegment } from '../../../common/records/variant'
import {
  parseSpriteIndex,
  spriteFrameBackgroundStyle,
  spriteSheetUrls,
  variantSpriteFrame,
} from '../../model/document/sprites'

export const COVER_SPRITE_WIDTH = 128
export const COVER_SPRITE_HEIGHT = 228

/** Kept from the end of a segment's source, whose last pictures often can't be grabbed. */
const END_MARGIN_SECONDS = 0.1

const positive = (seconds: number | undefined): number => Math.max(0, finiteOr(seconds, 0))

/** Under which the frame that was grabbed for a cover is kept. */
export function materialCoverKey(materialId: string | undefined, variantIndex: number, sourceStart = 0): string {
  const start = positive(sourceStart)
  return [materialId ?? '', start > 0 ? start.toFixed(2) : '0', coverFrameTimeFor(variantIndex)].join('|')
}

/** Seconds of the material at which the cover is grabbed. */
export function variantCoverTime(sourceStart: number, variantIndex: number, sourceDuration?: number): number {
  const length = positive(sourceDuration)
  const latest = length > 0 ? Math.max(0, length - END_MARGIN_SECONDS) : Number.POSITIVE_INFINITY
  return positive(sourceStart) + Math.min(coverFrameTimeFor(variantIndex), latest)
}

/** One thumbnail of the segment's material, as the background of a box in cover size. */
export function variantCoverSprite(
  segment: VariantSegment | undefined,
  variantIndex: number,
): CSSProperties | undefined {
  const index = parseSpriteIndex(segment?.spriteIndexJson)
  if (!segment || !index) return undefined
  const own = segment.spriteSheetUrls
  const sheets = own?.length ? own : spriteSheetUrls(segment.previewSpriteUrl, index)
  const fromSeconds = segment.sourceStart ?? 0
  const frame = variantSpriteFrame(index, { slots: COVER_FRAME_TIME_COUNT, fromSeconds, variantIndex })
  if (!sheets[0] || !frame) return undefined
  const sheet = sheets[frame.sheet] ?? sheets[0]
  return spriteFrameBackgroundStyle(sheet, index, frame, COVER_SPRITE_WIDTH, COVER_SPRITE_HEIGHT)
}

export interface CoverSources {
  /** Grabbed frames by their cover key. */
  materialCovers: ReadonlyMap<string, string>
  materialCoverFailures: ReadonlySet<string>
  /** All frames that the list asked for are there or have failed. */
  materialCoverReady: boolean
}

export type VariantCover = { url: string; sprite?: undefined } | { url?: undefined; sprite?: CSSProperties }

export function resolveVariantCover(
  { index, coverUrl, segments }: Pick<PreviewVariant, 'index' | 'coverUrl' | 'segments'>,
  { materialCovers, materialCoverFailures, materialCoverReady }: CoverSources,
): VariantCover {
  const [first] = segments
  const key = first && materialCoverKey(first.materialId, index, first.sourceStart)
  const grabbed = coverUrl || (key && materialCovers.get(key))
  // Shown any sooner, the thumbnail would be replaced under the user's eyes.
  const isWithoutFrame = key && materialCoverReady && !materialCoverFailures.has(key)
  const url = grabbed || (isWithoutFrame && first.thumbnailUrl)
  return url ? { url } : { sprite: variantCoverSprite(first, index) }
}
