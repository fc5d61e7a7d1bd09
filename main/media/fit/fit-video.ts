/*
 * Gets a video under a byte limit by trying ways in order of cost until one output fits. Copying
 * the streams comes first, then new sound beside a copied picture, then encodes that follow a bit
 * rate plan. All of them write to the same output path, so what fails or is too big is removed
 * before the next one starts. The encoder that worked is carried from the first encode to the
 * second.
 */
import { rm } from 'node:fs/promises'
import { fileBytes } from '../file-bytes'
import { h264EncoderArgs, resolveVideoEncoders } from '../h264-encoders'
import { mediaInput } from '../media-input'
import { type MediaCodecs, probeMediaCodecs } from '../probe'
import { runFfmpegBuffered } from '../run-ffmpeg'
import { type Compress, emitPhase, fits, overLimitError } from './ladder'
import { FF_BASE, FIT_MEDIA } from './settings'
import { computeVideoPlan, shrinkVideoPlan, type VideoPlan, videoFilters, videoPlanLabel } from './video-plan'

/**
 * The question mark makes the sound optional; without it FFmpeg would refuse a silent video.
 * Further tracks and subtitles are left out.
 */
const MAIN_STREAMS = ['-map', '0:v:0', '-map', '0:a:0?']
const FINISH = ['-map_metadata', '-1', '-movflags', '+faststart']
const KEEP_SOUND = ['-c', 'copy']
const NEW_SOUND = ['-c:v', 'copy', '-c:a', 'aac', '-b:a', '128k']

function buildVideoEncodeArgs(
  sourcePath: string,
  outputPath: string,
  probe: MediaCodecs,
  plan: VideoPlan,
  encoder: string,
) {
  const filters = videoFilters(plan, probe)
  return [
    ...[...FF_BASE, ...mediaInput(sourcePath), ...MAIN_STREAMS, ...(filters ? ['-vf', filters] : [])],
    ...h264EncoderArgs(encoder, plan.videoKbps),
    ...(probe.hasAudio ? ['-c:a', 'aac', '-b:a', `${FIT_MEDIA.audioKbps}k`] : []),
    ...[...FINISH, outputPath],
  ]
}

/** Answers the encoder that made the file; a listed hardware encoder may lack its device, then the next one is tried. */
export async function encodeVideoOnce(
  sourcePath: string,
  outputPath: string,
  probe: MediaCodecs,
  plan: VideoPlan,
  encoders: readonly string[],
  signal?: AbortSignal,
): Promise<string> {
  let reason = '没有可用的 H.264 编码器'
  for (const encoder of encoders) {
    try {
      await runFfmpegBuffered(buildVideoEncodeArgs(sourcePath, outputPath, probe, plan, encoder), signal)
      // A run that ends without an error but leaves an empty file counts as failed as well.
      if (await fileBytes(outputPath)) return encoder
      reason = '未生成输出文件'
    } catch (failure) {
      reason = failure instanceof Error ? failure.message : String(failure)
    }
    await rm(outputPath, { force: true })
  }
  throw new Error(`视频压缩失败：${reason}`)
}

/** Cheapest way first: streams copied, then only the sound made new, then at most two encodes. */
export const compressVideo: Compress = async (request, outputPath) => {
  const { path: sourcePath, maxBytes, quality, signal } = request
  const probe = await probeMediaCodecs(sourcePath)
  if (!probe.hasVideo) throw new Error('文件不包含视频流')
  // The plan divides by the length. Written this way round, the test stops NaN as well as 0.
  if (!(probe.durationSec > 0)) throw new Error('无法读取媒体时长')

  const rewrap = async (label: string, codecs: string[]) => {
    emitPhase(request, label)
    const args = [...FF_BASE, ...mediaInput(sourcePath), ...MAIN_STREAMS, ...codecs, ...FINISH, outputPath]
    // A failed copy, such as one of a codec that MP4 can't hold, is no error here: the half-made
    // file goes, and fits then answers false.
    await runFfmpegBuffered(args, signal).catch(() => rm(outputPath, { force: true }))
    return (await fits(outputPath, maxBytes)).ok
  }
  const source = { width: probe.width, height: probe.height, durationSec: probe.durationSec }
  if (await rewrap('尝试无损重封装…', KEEP_SOUND)) return { ...source, method: 'remux' }
  const strangeSound = probe.hasAudio && !['aac', 'mp3'].includes(probe.audioCodec)
  if (strangeSound && (await rewrap('尝试无损换音轨…', NEW_SOUND))) return { ...source, method: 'remux' }

  const plan = computeVideoPlan(probe, maxBytes, quality)
  let encoders = await resolveVideoEncoders()
  let lastBytes = 0
  for (const attempt of [plan, shrinkVideoPlan(plan)]) {
    emitPhase(request, videoPlanLabel(attempt))
    const encoder = await encodeVideoOnce(sourcePath, outputPath, probe, attempt, encoders, signal)
    const { ok, bytes } = await fits(outputPath, maxBytes)
    const { width, height } = attempt
    if (ok) return { method: 'transcode', encoder, width, height, durationSec: probe.durationSec }
    // Kept for the error message, since fits has already removed the file.
    lastBytes = bytes
    // The second encode starts with what worked: of [a, b, c] with b chosen, the order becomes [b,
    // a, c], so a is not tried in vain again.
    encoders = [encoder, ...encoders.filter((other) => other !== encoder)]
  }
  throw overLimitError(maxBytes, lastBytes)
}
