// Brings the files of one variant to hand and measures what the graph must know of them.
import { clamp, finiteOr } from '../../../common/numbers'
import type { ExportVariant, VariantBgmClip, VariantSegment } from '../../../common/records/variant'
import {
  type AlignedSegment,
  alignSegmentTimeline,
  resolveSegmentRead,
  type SegmentRead,
  speedOf,
} from '../../../common/segment-timeline'
import type { Span } from '../../../common/span'
import type { MediaProbe } from '../probe'
import {
  lastPictureOf,
  loopOf,
  type MediaAddress,
  musicAddress,
  type OnDownload,
  pictureAddress,
  probeInput,
  resolveInput,
  segmentAddress,
  stickerAddress,
  voiceAddress,
} from './inputs'
import type { SegmentLength } from './parts'
import { lookOf } from './picture-look'
import type { ClipSource, RenderSources, SegmentSource } from './sources'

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

/** Cuts are told in whole milliseconds: a picture that begins so shortly before the end belongs to what follows. */
const CUT_NOISE_SECONDS = 0.001

/** Behind its last picture a file has nothing to show, however long its sound goes on. */
function pictureWindow({ seekStart, readable }: SegmentRead, speed: number, lastPicture: number, fps: number) {
  const start = Math.min(seekStart, lastPicture)
  const inFrames = (seconds: number) => (seconds / speed) * fps
  return {
    start,
    frames: Math.max(1, Math.ceil(inFrames(readable - CUT_NOISE_SECONDS))),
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

async function probeSeen({ name }: MediaAddress, file: string): Promise<MediaProbe> {
  const measured = await probeInput(file)
  if (measured?.hasVideo) return measured
  const reason = measured ? '里没有画面' : '无法读取，可能已损坏'
  throw new Error(`素材「${name}」${reason}，请更换后重试`)
}

async function segmentSources(sources: readonly ClipSource<VariantSegment>[], fps: number) {
  const segments = sources.map(({ clip }) => clip)
  const [probes, lastPictures] = await Promise.all([
    Promise.all(sources.map(({ clip, file }) => probeSeen(segmentAddress(clip), file))),
    Promise.all(sources.map(({ file }) => lastPictureOf(file))),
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
  return sources.map(({ clip: segment, file }, index): SegmentSource => {
    const measured = probes[index] as MediaProbe
    const speed = speedOf(segment.speed)
    const read = readWindow(segment, durations[index] as number, speed, measured.duration)
    return {
      ...(lengths[index] as SegmentLength),
      file,
      segment,
      speed,
      read,
      picture: pictureWindow(read, speed, lastPictures[index] ?? Number.POSITIVE_INFINITY, fps),
      width: measured.width,
      height: measured.height,
      hasAudio: measured.hasAudio,
      ...lookOf(measured),
    }
  })
}

/** Music and voices are there to be heard: a film without them would not be what the user made. */
async function assertHeard({ name }: MediaAddress, file: string): Promise<void> {
  const measured = await probeInput(file)
  if (measured?.hasAudio) return
  const reason = measured ? '里没有声音' : '无法读取，可能已损坏'
  throw new Error(`音频文件「${name}」${reason}，请更换后重试`)
}

/** `batchMusic` plays where the variant has no music of its own. */
export async function collectSources(
  variant: ExportVariant,
  batchMusic: readonly VariantBgmClip[],
  fps: number,
  onDownload: OnDownload,
): Promise<RenderSources> {
  const { durationSeconds: end } = variant
  const isWithin = (clip: Span) => clip.timelineDuration > 0 && clip.timelineStart < end
  const isSeen = (clip: Span & { url: string }) => clip.url && isWithin(clip)

  // One after another, so that the progress of downloads rises steadily.
  async function resolve<Clip>(clips: readonly Clip[], address: (clip: Clip) => MediaAddress) {
    const sources: ClipSource<Clip>[] = []
    for (const clip of clips) sources.push({ clip, file: await resolveInput(address(clip), onDownload) })
    return sources
  }

  const segments = await resolve(variant.segments, segmentAddress)
  const music = (variant.bgmClips?.length ? variant.bgmClips : batchMusic).filter(
    (clip) => !clip.muted && clip.file && isWithin(clip),
  )
  const voices = (variant.audioClips ?? []).filter((clip) => clip.url && clip.durationSeconds > 0)
  const sources = {
    music: await resolve(music, musicAddress),
    voices: await resolve(voices, voiceAddress),
  }
  await Promise.all([
    ...sources.music.map(({ clip, file }) => assertHeard(musicAddress(clip), file)),
    ...sources.voices.map(({ clip, file }) => assertHeard(voiceAddress(clip), file)),
  ])
  const stickers = await resolve((variant.stickerClips ?? []).filter(isSeen), stickerAddress)
  const pictures = await resolve((variant.compositeVideoClips ?? []).filter(isSeen), pictureAddress)
  return {
    ...sources,
    segments: await segmentSources(segments, fps),
    stickers: await Promise.all(
      stickers.map(async (source) => ({ ...source, loopSeconds: await loopOf(source.file) })),
    ),
    pictures: await Promise.all(
      pictures.map(async (source) => {
        const measured = await probeSeen(pictureAddress(source.clip), source.file)
        return { ...source, hasAudio: measured.hasAudio, ...lookOf(measured) }
      }),
    ),
  }
}
