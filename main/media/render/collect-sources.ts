// Brings the files of one variant to hand and measures what the graph must know of them.
import path from 'node:path'
import querystring from 'node:querystring'
import { clamp, finiteOr } from '../../../common/numbers'
import type { ExportVariant, VariantBgmClip, VariantSegment } from '../../../common/records/variant'
import {
  type AlignedSegment,
  alignSegmentTimeline,
  resolveSegmentRead,
  type SegmentRead,
} from '../../../common/segment-timeline'
import { hdrToSdrFilters, isHdrColorTags } from '../hdr'
import { coloursOf } from './colours'
import {
  addressOf,
  lastPictureOf,
  type MediaAddress,
  type OnDownload,
  pictureAddress,
  probeInput,
  resolveInput,
  stickerAddress,
} from './inputs'
import type { SegmentLength } from './parts'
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

/** Behind its last picture a file has nothing to show, however long its sound goes on. */
function pictureWindow({ seekStart, readable }: SegmentRead, speed: number, lastPicture: number, fps: number) {
  const start = Math.min(seekStart, lastPicture)
  const inFrames = (seconds: number) => (seconds / speed) * fps
  return {
    start,
    // A frame that only rounding adds is none.
    frames: Math.max(1, Math.ceil(inFrames(readable) - 0.01)),
    last: Math.floor(inFrames(lastPicture - start)),
  }
}

/**
 * A segment is shown until the next one begins. Variants whose segments were cut shorter keep the starts that their
 * texts and sounds go by, and joined without a gap all later pictures would come too early.
 */
function untilNext(segments: readonly AlignedSegment[], fps: number): SegmentLength[] {
  const inFrames = (seconds: number) => Math.round(seconds * fps)
  const shown = segments.map(({ start, duration }, index) => {
    const next = segments[index + 1]
    return Math.max(1, inFrames(next ? next.start - start : duration))
  })
  // A transition is over before the segment that it leads into.
  return segments.map(({ tail }, index) => ({
    shown: shown[index] as number,
    tail: Math.min(inFrames(tail), shown[index + 1] ?? 0),
  }))
}

async function segmentSources(segments: readonly VariantSegment[], files: string[], fps: number) {
  // A file that can't be measured is read for as long as asked, and counts as silent.
  const [probes, lastPictures] = await Promise.all([
    Promise.all(files.map(probeInput)),
    Promise.all(files.map(lastPictureOf)),
  ])
  const durations = segments.map(({ durationSeconds }) => Math.max(0.05, finiteOr(durationSeconds, 0)))
  const timeline = alignSegmentTimeline(
    segments.map(({ timelineStart, transitionSeconds }, index) => {
      const durationSeconds = durations[index] as number
      return {
        timelineStart,
        durationSeconds,
        transitionSeconds: clamp(finiteOr(transitionSeconds, 0), 0, durationSeconds),
      }
    }),
    fps,
  )
  const lengths = untilNext(timeline, fps)
  return segments.map((segment, index): SegmentSource => {
    const measured = probes[index]
    const speed = speedOf(segment.speed)
    const read = readWindow(segment, durations[index] as number, speed, measured?.duration ?? 0)
    return {
      ...(lengths[index] as SegmentLength),
      file: files[index] as string,
      segment,
      speed,
      read,
      picture: pictureWindow(read, speed, lastPictures[index] ?? Number.POSITIVE_INFINITY, fps),
      width: measured?.width ?? 0,
      height: measured?.height ?? 0,
      hasAudio: measured?.hasAudio ?? false,
      colours: coloursOf(measured),
      toneMapping: measured && isHdrColorTags(measured) ? hdrToSdrFilters(measured) : undefined,
    }
  })
}

/** The name that the user knows a file by; copies of remote ones have others. */
const nameOf = (url: string, file: string) =>
  /^https?:/i.test(url) ? querystring.unescape(path.posix.basename(new URL(url).pathname)) : path.basename(file)

/** Music and voices are there to be heard: a film without them would not be what the user made. */
async function assertHeard(url: string, file: string): Promise<void> {
  const measured = await probeInput(file)
  if (measured?.hasAudio) return
  const reason = measured ? '里没有声音' : '无法读取，可能已损坏'
  throw new Error(`音频文件「${nameOf(url, file)}」${reason}，请更换后重试`)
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
  await Promise.all([
    ...sources.music.map(({ clip, file }) => assertHeard(clip.file, file)),
    ...sources.voices.map(({ clip, file }) => assertHeard(clip.url, file)),
  ])
  const pictures = await resolve((variant.compositeVideoClips ?? []).filter(isSeen), pictureAddress)
  return {
    ...sources,
    segments: await segmentSources(
      variant.segments,
      segments.map(({ file }) => file),
      fps,
    ),
    pictures: await Promise.all(
      pictures.map(async (source) => {
        const measured = await probeInput(source.file)
        return { ...source, hasAudio: measured?.hasAudio ?? false, colours: coloursOf(measured) }
      }),
    ),
  }
}
