/*
 * Turns a playback time into the scroll offset of a rail, gliding from the centre of the spoken
 * character to the next one's as its time passes.
 */
import { clamp } from '../../../../common/numbers'

export interface RailChar {
  char: string
  beginMs?: number
  endMs?: number
}

/** Keeps the character that is being spoken under the mark in the middle. */
export function railScrollLeftForTime(
  chars: readonly RailChar[],
  timeMs: number,
  centres: readonly number[],
  viewportWidth: number,
): number {
  const centreOf = (index: number) => centres[index] ?? 0
  const last = chars.length - 1
  const endOf = ({ beginMs = 0, endMs = beginMs }: RailChar) => endMs
  const [first] = chars
  let point = centreOf(0)
  if (first && timeMs > (first.beginMs ?? 0)) {
    // The first character that isn't over yet. In a pause before it, progress clamps to 0, so the
    // rail waits at its centre.
    const current = chars.findIndex((char) => endOf(char) > timeMs)
    const char = chars[current]
    if (!char) point = centreOf(last)
    else {
      const { beginMs = 0 } = char
      const progress = clamp((timeMs - beginMs) / Math.max(0.001, endOf(char) - beginMs), 0, 1)
      point = centreOf(current) + (centreOf(Math.min(current + 1, last)) - centreOf(current)) * progress
    }
  }
  return Math.max(0, point - viewportWidth / 2)
}
