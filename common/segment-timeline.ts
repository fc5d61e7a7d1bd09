// When the segments of a variant start and end, and which part of its source each one reads.
import { finiteOr } from './numbers'
import { frameSecondsOf, snapSecondsToFrame } from './transitions'

export const MIN_READABLE_SOURCE_SECONDS = 0.1
/** Transitions up to this length count as none. */
const NO_TRANSITION_SECONDS = 0.01

/** Seconds, but for the speed. */
export interface SegmentReadRequest {
  seekStart: number
  requested: number
  /** 0 when the file could not be measured. */
  materialDuration: number
  speed: number
  duration: number
  plannedFreeze: number
}

/** A speed that can't be played counts as the usual one. */
export const speedOf = (speed: number | undefined): number => (speed && speed > 0 && Number.isFinite(speed) ? speed : 1)

export interface SegmentRead {
  seekStart: number
  readable: number
  /** How long the last frame is held at the end. */
  padSeconds: number
}

export function resolveSegmentRead(input: SegmentReadRequest): SegmentRead {
  const speed = speedOf(input.speed)
  const duration = Math.max(0.05, finiteOr(input.duration, 0))
  const requested = input.requested > 0 ? finiteOr(input.requested, duration) : duration
  const plannedFreeze = Math.max(0, finiteOr(input.plannedFreeze, 0))
  const seek = Math.max(0, finiteOr(input.seekStart, 0))
  const material = finiteOr(input.materialDuration, 0)
  if (material <= 0) return { seekStart: seek, readable: requested, padSeconds: plannedFreeze }

  const seekStart =
    seek + MIN_READABLE_SOURCE_SECONDS <= material ? seek : Math.max(0, material - MIN_READABLE_SOURCE_SECONDS)
  const available = Math.max(0, material - seekStart)
  const readable = Math.min(requested, Math.max(available, MIN_READABLE_SOURCE_SECONDS))
  const delivered = Math.min(readable, available) / speed
  return { seekStart, readable, padSeconds: Math.max(plannedFreeze, duration - delivered) }
}

export interface TimedSegment {
  timelineStart?: number
  durationSeconds: number
  transitionSeconds?: number
}

/** On the frame grid. `tail` is the picture at the end that the next segment's transition lies over. */
export interface AlignedSegment {
  start: number
  duration: number
  tail: number
  videoLength: number
}

export function alignSegmentTimeline(segments: readonly TimedSegment[], fps: number): AlignedSegment[] {
  const frame = frameSecondsOf(fps)
  let cursor = 0
  return segments.map(({ timelineStart = 0, durationSeconds }, index) => {
    const base = timelineStart > 0 ? timelineStart : cursor
    const start = snapSecondsToFrame(base, fps)
    const end = snapSecondsToFrame(base + Math.max(0, durationSeconds), fps)
    const duration = Math.max(frame, end - start)
    const transition = segments[index + 1]?.transitionSeconds ?? 0
    const tail = transition > NO_TRANSITION_SECONDS ? Math.max(frame, snapSecondsToFrame(transition, fps, 'ceil')) : 0
    cursor = start + duration
    return { start, duration, tail, videoLength: duration + tail }
  })
}
