// Variants cut from the same material show different frames as their covers; a variant always shows the same one.

export const COVER_FRAME_TIMES = [0.2, 0.45, 0.7, 0.95, 1.2, 1.45, 1.7, 1.95] as const
export const COVER_FRAME_TIME_COUNT = COVER_FRAME_TIMES.length

/** Unsigned 32-bit hash of a variant's index. */
export function coverFrameSeed(index: number): number {
  let hash = (Math.abs(Number.isFinite(index) ? Math.round(index) : 0) + 1) >>> 0
  hash = Math.imul(hash ^ (hash >>> 16), 0x9e3779b1) >>> 0
  hash = Math.imul(hash ^ (hash >>> 13), 0x85ebca6b) >>> 0
  return (hash ^ (hash >>> 16)) >>> 0
}

/** Seconds into the variant. */
export const coverFrameTimeFor = (index: number): number =>
  COVER_FRAME_TIMES[coverFrameSeed(index) % COVER_FRAME_TIME_COUNT] ?? COVER_FRAME_TIMES[0]
