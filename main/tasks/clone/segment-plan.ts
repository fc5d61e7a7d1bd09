/** The longest video that the replicating models take, a hundredth below their limit. */
export const SEGMENT_SEC = 14.99
const NOMINAL_SEC = 15
const SHORTEST_LAST_SEC = 2
const NEGLIGIBLE_SEC = 0.05

const hundredths = (seconds: number) => Number(seconds.toFixed(2))

/** The lengths of the segments that follow each other from the video's start. */
export function planSegments(durationSec: number): number[] {
  if (durationSec <= SEGMENT_SEC) return [hundredths(durationSec)]
  const whole = Math.floor(durationSec / NOMINAL_SEC)
  if (whole > 0 && durationSec - whole * NOMINAL_SEC < 1) return new Array<number>(whole).fill(SEGMENT_SEC)

  const lengths: number[] = []
  for (let rest = durationSec; rest > NEGLIGIBLE_SEC; rest -= SEGMENT_SEC) lengths.push(Math.min(SEGMENT_SEC, rest))
  const [before, last] = lengths.slice(-2)
  if (before && last && last < SHORTEST_LAST_SEC) {
    const shortened = before - (SHORTEST_LAST_SEC - last)
    if (shortened >= SHORTEST_LAST_SEC) lengths.splice(-2, 2, shortened, SHORTEST_LAST_SEC)
  }
  return lengths.map(hundredths)
}

export const totalOf = (lengths: number[]): number => hundredths(lengths.reduce((sum, length) => sum + length, 0))
