import { clamp, twoDigits } from '../../../common/numbers'
import type { FrameRate } from '../../../common/records/mix-project'

export const TICKS_PER_SECOND = 120000
/** Shortest clip on a composite lane. */
export const MIN_CLIP_TICKS = 30000
/** A voice clip ending this close to its slot's end counts as reaching it. */
export const SLOT_EDGE_TOLERANCE_TICKS = 2
export const DEFAULT_MATERIAL_TICKS = 600000
export const DEFAULT_MUSIC_TICKS = 1800000
export const DEFAULT_SLOT_TICKS = 240000
export const DEFAULT_STICKER_SECONDS = 3
export const DEFAULT_TEXT_SECONDS = 2
/** Slowest speed at which a candidate is stretched over its slot. */
export const MIN_FILL_SPEED = 0.5
/** Slowest speed that fitting to the slot sets. */
export const MIN_FIT_SPEED = 0.01
export const DEFAULT_FRAME_RATE: Readonly<FrameRate> = { numerator: 30, denominator: 1 }

export const secondsToTicks = (seconds: number): number => Math.round(seconds * TICKS_PER_SECOND)
/** Length of a measured medium; nothing for 0, NaN or Infinity, which media elements report until they know it. */
export const measuredTicks = (seconds: number | undefined): number | undefined =>
  seconds !== undefined && seconds > 0 && seconds < Number.POSITIVE_INFINITY
    ? Math.max(1, secondsToTicks(seconds))
    : undefined
export const ticksToSeconds = (ticks: number): number => ticks / TICKS_PER_SECOND
export const ticksToPixels = (ticks: number, pixelsPerSecond: number): number => ticksToSeconds(ticks) * pixelsPerSecond
export const pixelsToTicks = (pixels: number, pixelsPerSecond: number): number =>
  secondsToTicks(pixels / pixelsPerSecond)

export const framesPerSecondOf = ({ numerator, denominator }: FrameRate): number =>
  numerator > 0 && denominator > 0 ? numerator / denominator : 30
export const ticksPerFrame = (rate: FrameRate): number => TICKS_PER_SECOND / framesPerSecondOf(rate)
export const framesToTicks = (frames: number, rate: FrameRate): number =>
  Math.round(Math.max(0, frames) * ticksPerFrame(rate))

export function ticksToFrames(ticks: number, rate: FrameRate, mode: 'round' | 'floor' | 'ceil' = 'round'): number {
  const frames = Math.max(0, ticks) / ticksPerFrame(rate)
  // A tick count made from whole frames is rounded, so at odd rates it lies a hair beside its frame.
  const whole = Math.round(frames)
  return framesToTicks(whole, rate) === ticks ? whole : Math[mode](frames)
}

export const snapTicksToFrame = (ticks: number, rate: FrameRate): number =>
  framesToTicks(ticksToFrames(ticks, rate), rate)

/** The first whole frame of what begins at a time, which may lie between two. */
export const firstFrameFrom = (ticks: number, rate: FrameRate): number =>
  framesToTicks(ticksToFrames(ticks, rate, 'ceil'), rate)

/** The nearest whole frame within a range; a range shorter than a frame gives the first frame in or after it. */
export function clampToFrameRange(ticks: number, from: number, to: number, rate: FrameRate): number {
  const first = ticksToFrames(from, rate, 'ceil')
  const last = Math.max(first, ticksToFrames(to, rate, 'floor'))
  return framesToTicks(clamp(ticksToFrames(ticks, rate), first, last), rate)
}

/** hh:mm:ss, with frames hh:mm:ss:ff. */
export function formatTimecode(ticks: number, withFrames = false, rate: FrameRate = DEFAULT_FRAME_RATE): string {
  const seconds = Math.floor(Math.max(0, ticksToSeconds(ticks)))
  const fields = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60), seconds % 60]
  if (withFrames) {
    fields.push(Math.max(0, ticksToFrames(ticks, rate, 'floor') - Math.ceil(seconds * framesPerSecondOf(rate))))
  }
  return fields.map(twoDigits).join(':')
}

/** mm:ss.hh */
export function formatTimecodeHundredths(ticks: number): string {
  const hundredths = Math.round(Math.max(0, ticksToSeconds(ticks)) * 100)
  const seconds = ((hundredths % 6000) / 100).toFixed(2).padStart(5, '0')
  return `${twoDigits(Math.floor(hundredths / 6000))}:${seconds}`
}

/** Length of a slot as its label shows it. */
export const slotLengthLabel = (ticks: number): string => `${ticksToSeconds(ticks).toFixed(2)}s`
