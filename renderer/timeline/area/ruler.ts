import type { FrameRate } from '../../../common/records/mix-project'
import { formatTimecode, formatTimecodeHundredths, framesPerSecondOf } from '../../model/document/time'

export const RULER_STEP_SECONDS: readonly number[] = [0.15, 0.25, 0.3, 0.45, 0.5, 1, 2, 5, 10, 60, 120, 300]
export const RULER_MAJOR_MIN_PX = 108
export const RULER_MINOR_MIN_PX = 14
/** Narrowest major step when the ruler counts single frames. */
export const RULER_FRAME_MAJOR_MIN_PX = 84

const MINOR_FRAMES = [1, 2, 3, 5, 9, 10, 15, 20, 30, 60, 120, 300, 600]
const COUNTED_MAJOR_FRAMES = [1, 2, 3, 4, 5, 6, 8, 10, 12, 15, 20, 30, 60]

export interface RulerSteps {
  majorFrames: number
  minorFrames: number
  frameLabels: boolean
  subSecondLabels: boolean
}

export function rulerSteps(pixelsPerSecond: number, rate: FrameRate): RulerSteps {
  const fps = framesPerSecondOf(rate)
  const width = (frames: number) => (frames / fps) * pixelsPerSecond
  const candidates = RULER_STEP_SECONDS.map((seconds) => Math.max(1, Math.round(seconds * fps)))
  const major = candidates.find((frames) => width(frames) >= RULER_MAJOR_MIN_PX) ?? candidates.at(-1) ?? 1
  const minor = MINOR_FRAMES.find((frames) => major % frames === 0 && width(frames) >= RULER_MINOR_MIN_PX) ?? major
  if (minor === 1) {
    const counted = COUNTED_MAJOR_FRAMES.find(
      (frames) => Math.round(fps) % frames === 0 && width(frames) >= RULER_FRAME_MAJOR_MIN_PX,
    )
    return { majorFrames: counted ?? major, minorFrames: 1, frameLabels: true, subSecondLabels: false }
  }
  return { majorFrames: major, minorFrames: minor, frameLabels: false, subSecondLabels: major < fps }
}

export function rulerLabel(
  frameIndex: number,
  ticks: number,
  rate: FrameRate,
  frameLabels: boolean,
  subSecondLabels: boolean,
): string {
  const withinSecond = frameIndex % Math.max(1, Math.round(framesPerSecondOf(rate)))
  if (frameLabels && withinSecond !== 0) return `${withinSecond}f`
  if (!frameLabels && subSecondLabels) return formatTimecodeHundredths(ticks)
  return formatTimecode(ticks).slice(3)
}
