// In large batches the later variants use their sources a little later, so that they look less like the first ones.
import type { PreviewVariant, VariantSegment } from '../../../common/records/variant'

export const FAR_VARIANT_THRESHOLD = 150
export const FAR_VARIANT_SHIFTS = [0.2, 0.4, 0.6, 0.8, 1, 1.2] as const

const SHORTEST_TRIM = 0.05
const SHORTEST_SEGMENT = 0.3
const MOST_TRIMMED = 0.15

const toMilliseconds = (seconds: number): number => Math.round(seconds * 1000) / 1000

function shiftSegmentSource(segment: VariantSegment, shift: number): VariantSegment {
  const { durationSeconds, playbackSpeed: speed = 1, sourceStart, sourceTotalSeconds = 0 } = segment
  if (sourceTotalSeconds - sourceStart - durationSeconds * speed >= shift * speed) {
    return { ...segment, sourceStart: sourceStart + shift * speed }
  }
  const trimmed = Math.min(shift, durationSeconds * MOST_TRIMMED, durationSeconds - SHORTEST_SEGMENT)
  if (trimmed < SHORTEST_TRIM) return segment
  // The segment keeps its length, or the pictures behind it would run ahead of voice and subtitles.
  return {
    ...segment,
    sourceStart: sourceStart + trimmed * speed,
    freezeSeconds: toMilliseconds((segment.freezeSeconds ?? 0) + trimmed),
    ...(segment.sourceDuration !== undefined && {
      sourceDuration: Math.max(0.05, segment.sourceDuration - trimmed * speed),
    }),
  }
}

export function shiftFarVariants(
  variants: readonly PreviewVariant[],
  threshold = FAR_VARIANT_THRESHOLD,
): readonly PreviewVariant[] {
  if (variants.length <= threshold) return variants
  return variants.map((variant, position) => {
    const place = variant.index ? variant.index - 1 : position
    const shift = place >= threshold ? FAR_VARIANT_SHIFTS[place % FAR_VARIANT_SHIFTS.length] : undefined
    if (!shift) return variant
    return { ...variant, segments: variant.segments.map((segment) => shiftSegmentSource(segment, shift)) }
  })
}
