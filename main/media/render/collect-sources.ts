// Brings the files of one variant to hand and measures what the graph must know of them.
import { clamp, finiteOr } from '../../../common/numbers'
import type { ExportVariant, VariantBgmClip, VariantSegment } from '../../../common/records/variant'
import { type AlignedSegment, alignSegmentTimeline, resolveSegmentRead } from '../../../common/segment-timeline'
import { frameSecondsOf } from '../../../common/transitions'
import { hdrToSdrFilters, isHdrColorTags } from '../hdr'
import {
  addressOf,
  type MediaAddress,
  type OnDownload,
  pictureAddress,
  probeInput,
  resolveInput,
  stickerAddress,
} from './inputs'
import { type ClipSource, type RenderSources, type SegmentSource, speedOf } from './sources'

function readWindow(segment: VariantSegment, duration: number, speed: number, materialDuration: number) {
  const { sourceDuration = 0 } = segment
  const requested =
    speed !== 1 && sourceDuration > 0 ? Math.max(0.05, speed < 1 ? sourceDuration : duration * speed) : duration
  return resolveSegmentRead({
    seekStart: segment.sourceStart,
    requested,
    materialDuration,
    speed,
    duration,
    plannedFreeze: segment.freezeSeconds ?? 0,
  })
}

/**
 * A segment is shown until the next one begins. Variants whose segments were cut shorter keep the starts that their
 * texts and sounds go by, and joined without a gap all later pictures would come too early.
 */
function untilNext(segments: readonly AlignedSegment[], fps: number): AlignedSegment[] {
  const shown = segments.map(({ start, duration }, index) => {
    const next = segments[index + 1]
    return next ? Math.max(frameSecondsOf(fps), next.start - start) : duration
  })
  return segments.map((segment, index) => {
    // A transition is over before the segment that it leads into.
    const tail = Math.min(segment.tail, shown[index + 1] ?? 0)
    return { ...segment, tail, videoLength: (shown[index] as number) + tail }
  })
}

async function segmentSources(segments: readonly VariantSegment[], files: string[], fps: number) {
  // A file that can't be measured is read for as long as asked, and counts as silent.
  const probes = await Promise.all(files.map(probeInput))
  const lengths = segments.map(({ durationSeconds }) => Math.max(0.05, finiteOr(durationSeconds, 0)))
  const timeline = alignSegmentTimeline(
    segments.map(({ timelineStart, transitionSeconds }, index) => {
      const durationSeconds = lengths[index] as number
      return {
        timelineStart,
        durationSeconds,
        transitionSeconds: clamp(finiteOr(transitionSeconds, 0), 0, durationSeconds),
      }
    }),
    fps,
  )
  const aligned = untilNext(timeline, fps)
  return segments.map((segment, index): SegmentSource => {
    const measured = probes[index]
    const speed = speedOf(segment.speed)
    return {
      file: files[index] as string,
      segment,
      speed,
      read: readWindow(segment, lengths[index] as number, speed, measured?.duration ?? 0),
      aligned: aligned[index] as AlignedSegment,
      width: measured?.width ?? 0,
      height: measured?.height ?? 0,
      hasAudio: measured?.hasAudio ?? false,
      toneMapping: measured && isHdrColorTags(measured) ? hdrToSdrFilters(measured) : undefined,
    }
  })
}

/** `batchMusic` plays where the variant has no music of its own. */
export async function collectSources(
  variant: ExportVariant,
  batchMusic: readonly VariantBgmClip[],
  fps: number,
  onDownload: OnDownload,
): Promise<RenderSources> {
  const { durationSeconds: end } = variant
  const isSeen = (clip: { url: string; timelineStart: number; timelineDuration: number }) =>
    clip.url && clip.timelineDuration > 0 && clip.timelineStart < end

  // One after another, so that the progress of downloads rises steadily.
  async function resolve<Clip>(clips: readonly Clip[], address: (clip: Clip) => MediaAddress) {
    const sources: ClipSource<Clip>[] = []
    for (const clip of clips) sources.push({ clip, file: await resolveInput(address(clip), onDownload) })
    return sources
  }

  const segments = await resolve(variant.segments, (segment) => addressOf(segment.url, segment.materialId))
  const music = (variant.bgmClips?.length ? variant.bgmClips : batchMusic).filter(
    (clip) => !clip.muted && clip.file && clip.timelineDuration > 0,
  )
  const voices = (variant.audioClips ?? []).filter((clip) => clip.url && clip.durationSeconds > 0)
  const sources = {
    music: await resolve(music, (clip) => addressOf(clip.file, clip.materialId)),
    voices: await resolve(voices, (clip) => addressOf(clip.url, clip.materialId)),
    stickers: await resolve((variant.stickerClips ?? []).filter(isSeen), stickerAddress),
  }
  const pictures = await resolve((variant.compositeVideoClips ?? []).filter(isSeen), pictureAddress)
  return {
    ...sources,
    segments: await segmentSources(
      variant.segments,
      segments.map(({ file }) => file),
      fps,
    ),
    pictures: await Promise.all(
      pictures.map(async (source) => ({ ...source, hasAudio: (await probeInput(source.file))?.hasAudio ?? false })),
    ),
  }
}
