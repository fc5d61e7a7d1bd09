// The pictures of one slot in one variant.
import type { ClipTransition, MixClip } from '../../../common/records/mix-project'
import type { VariantSegment } from '../../../common/records/variant'
import { clampVolume } from '../document/clip-values'
import { speedOf } from '../document/lookup'
import { secondsToTicks, ticksToSeconds } from '../document/time'
import type { CandidateGroup, SlotCandidate } from './candidates'
import { fitSegmentToLength, naturalSegmentTicks, segmentSourceStart } from './segment-length'

export interface SlotSegment {
  /** Before it has its place in the variant. */
  segment: VariantSegment
  /** Where the project's time stands when the segment begins, in seconds. Texts and voice follow it. */
  projectStart: number
}

const SHORTEST_SECONDS = 0.05
const SHORTEST_TICKS = secondsToTicks(SHORTEST_SECONDS)
const atLeastShortest = (seconds: number): number => Math.max(SHORTEST_SECONDS, seconds)

interface Playing {
  ticks: number
  fields: Pick<VariantSegment, 'playbackSpeed' | 'speed' | 'sourceDuration' | 'freezeSeconds'>
}

/** Without a length to fill, the video lasts as long as on the timeline. */
function playFor(candidate: SlotCandidate, length: number | undefined): Playing {
  const ownSpeed = speedOf(candidate.clip)
  if (length === undefined) {
    const ticks = naturalSegmentTicks(candidate)
    const sourceDuration = atLeastShortest(ticksToSeconds(ticks) * ownSpeed)
    return { ticks, fields: { playbackSpeed: ownSpeed, ...(ownSpeed !== 1 && { speed: ownSpeed, sourceDuration }) } }
  }
  const { outputTicks, sourceSpanTicks, speed, freezeSeconds } = fitSegmentToLength(candidate, length)
  const sourceDuration = atLeastShortest(ticksToSeconds(sourceSpanTicks))
  return {
    ticks: outputTicks,
    fields: {
      playbackSpeed: speed,
      ...((speed !== 1 || freezeSeconds > 0) && { speed, sourceDuration }),
      ...(freezeSeconds > 0.01 && { freezeSeconds: Math.round(freezeSeconds * 1000) / 1000 }),
    },
  }
}

function segmentOf(
  candidate: SlotCandidate,
  { ticks, fields }: Playing,
  muted: boolean,
  transition: ClipTransition | undefined,
): VariantSegment {
  const { clip } = candidate
  return {
    materialId: clip.assetId,
    url: clip.mediaUrl ?? '',
    name: clip.name,
    storyboardClipId: clip.storyboardClipId ?? '',
    durationSeconds: atLeastShortest(ticksToSeconds(ticks)),
    sourceStart: ticksToSeconds(segmentSourceStart(candidate)),
    ...fields,
    ...(clip.sourceTotalDuration > 0 && { sourceTotalSeconds: ticksToSeconds(clip.sourceTotalDuration) }),
    muted: muted || candidate.trackMuted || !!clip.audioMuted,
    volume: clampVolume(clip.volume ?? 100),
    ...(clip.videoAdjust && { videoAdjust: clip.videoAdjust }),
    ...(clip.videoTransform && { videoTransform: clip.videoTransform }),
    ...(clip.thumbnailUrl && { thumbnailUrl: clip.thumbnailUrl }),
    ...(clip.previewSpriteUrl && { previewSpriteUrl: clip.previewSpriteUrl }),
    ...(clip.spriteIndexJson && { spriteIndexJson: clip.spriteIndexJson }),
    ...(clip.spriteSheetUrls?.length && { spriteSheetUrls: clip.spriteSheetUrls }),
    ...(transition && { transition }),
    timelineStart: 0,
    transitionSeconds: 0,
  }
}

/**
 * `voiceTicks` is the length of the voice that the pictures are fitted to: none runs past it, and the last one fills what
 * the others leave. With 0 every picture has its natural length.
 */
export function slotSegments(
  group: CandidateGroup,
  voiceTicks: number,
  isSilenced: (clip: MixClip) => boolean,
  transition: ClipTransition | undefined,
): SlotSegment[] {
  const segments: SlotSegment[] = []
  let shown = 0
  for (const [index, candidate] of group.entries()) {
    const { clip, storyboardStart } = candidate
    const left = voiceTicks - shown
    if (voiceTicks > 0 && left <= 0) break
    // One that would leave only a flash for the next takes that too.
    const fills = index === group.length - 1 || naturalSegmentTicks(candidate) > left - SHORTEST_TICKS
    const playing = playFor(candidate, voiceTicks > 0 && fills ? left : undefined)
    if (playing.ticks <= 0) continue
    const offset = clip.storyboardHidden ? 0 : Math.max(0, clip.timelineStart - storyboardStart)
    segments.push({
      segment: segmentOf(candidate, playing, isSilenced(clip), index === 0 ? transition : undefined),
      // Pictures that follow a voice leave none of it out, wherever they stand in their slot.
      projectStart: ticksToSeconds(storyboardStart + (voiceTicks > 0 ? shown : offset)),
    })
    shown += playing.ticks
  }
  return segments
}
