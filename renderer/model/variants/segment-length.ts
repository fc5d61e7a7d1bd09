// How long a video is seen, in ticks, and how it is stretched over the length of a voice.
import type { MixClip } from '../../../common/records/mix-project'
import { clipEnd, speedOf } from '../document/lookup'
import { MIN_FILL_SPEED, ticksToSeconds } from '../document/time'
import type { SlotCandidate } from './candidates'

function nominalLength(clip: MixClip): number {
  if (speedOf(clip) !== 1 && clip.timelineDuration > 0) return clip.timelineDuration
  return [clip.placementMaxDuration, clip.sourceDuration].find((length) => length > 0) ?? clip.timelineDuration
}

/** Ticks of the clip that lie before its slot. */
const skippedHead = ({ clip, storyboardStart }: SlotCandidate): number =>
  clip.storyboardHidden ? 0 : Math.max(0, storyboardStart - clip.timelineStart)

export const segmentSourceStart = (candidate: SlotCandidate): number =>
  candidate.clip.sourceStart + skippedHead(candidate) * speedOf(candidate.clip)

const knownSource = (clip: MixClip, from: number): number | undefined =>
  clip.sourceTotalDuration > 0 ? Math.max(0, clip.sourceTotalDuration - from) : undefined

/** What the clip can show at its own speed. */
function availableLength(clip: MixClip): number {
  const nominal = nominalLength(clip)
  const source = knownSource(clip, clip.sourceStart)
  return Math.max(0, source === undefined ? nominal : Math.min(nominal, Math.round(source / speedOf(clip))))
}

/** As long as the timeline shows it in its slot; a hidden one as long as the slot lasts. */
export function naturalSegmentTicks({ clip, storyboardStart, storyboardDuration }: SlotCandidate): number {
  const length = Math.min(storyboardDuration || nominalLength(clip), availableLength(clip))
  if (clip.storyboardHidden) return length
  const overlap =
    Math.min(clipEnd(clip), storyboardStart + storyboardDuration) - Math.max(clip.timelineStart, storyboardStart)
  return Math.max(0, Math.min(length, overlap))
}

export interface SegmentFit {
  outputTicks: number
  sourceSpanTicks: number
  speed: number
  freezeSeconds: number
}

/** Cuts the video to the length, or slows it down and holds its last frame for what is still missing. */
export function fitSegmentToLength(candidate: SlotCandidate, length: number): SegmentFit {
  const { clip } = candidate
  const ownSpeed = speedOf(clip)
  const available = availableLength(clip)
  const source = knownSource(clip, segmentSourceStart(candidate)) ?? available * ownSpeed
  const span = (speed: number) => Math.min(source, Math.round(length * speed))
  if (available >= length) {
    return { outputTicks: length, sourceSpanTicks: span(ownSpeed), speed: ownSpeed, freezeSeconds: 0 }
  }
  const speed = Math.max(Math.min(ownSpeed, MIN_FILL_SPEED), (ownSpeed * available) / length)
  const freeze = length - span(speed) / speed
  return {
    outputTicks: length,
    sourceSpanTicks: span(speed),
    speed,
    freezeSeconds: Math.max(0, ticksToSeconds(freeze)),
  }
}
