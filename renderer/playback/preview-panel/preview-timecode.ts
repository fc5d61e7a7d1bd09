import { twoDigits } from '../../../common/numbers'

/** Minutes, seconds and frames; minutes go on past 59. */
export function formatPreviewTimecode(time: number, frameRate: number): string {
  // A time on a frame's edge may lie a rounding error before it.
  const frames = Math.floor(Math.max(0, time) * frameRate + 0.001)
  const seconds = Math.floor(frames / frameRate + 0.000001)
  const parts = [Math.floor(seconds / 60), seconds % 60, Math.floor(frames - seconds * frameRate + 0.001)]
  return parts.map(twoDigits).join(':')
}
