import { clamp } from '../../../common/numbers'
import { mediaInput } from '../media-input'
import { probeMediaCodecs } from '../probe'
import { runFfmpegBuffered } from '../run-ffmpeg'
import { type Compress, emitPhase, fits, overLimitError } from './ladder'
import { FF_BASE, FIT_MEDIA } from './settings'

/** The bit rates to try, in order. */
export function planAudioKbps(maxBytes: number, durationSec: number): [number, number] {
  const { audioBudgetRatio, minAudioKbps, maxAudioKbps, retryKbpsFactor } = FIT_MEDIA
  const planned = Math.floor((maxBytes * 8 * audioBudgetRatio) / durationSec / 1000)
  const first = clamp(planned, minAudioKbps, maxAudioKbps)
  return [first, Math.max(32, Math.round(first * retryKbpsFactor))]
}

export const compressAudio: Compress = async (request, outputPath) => {
  const { path: sourcePath, maxBytes } = request
  const { durationSec } = await probeMediaCodecs(sourcePath)
  if (!(durationSec > 0)) throw new Error('无法读取媒体时长')
  let lastBytes = 0
  for (const kbps of planAudioKbps(maxBytes, durationSec)) {
    emitPhase(request, `压缩音频（${kbps}kbps）…`)
    const encode = ['-vn', '-c:a', 'libmp3lame', '-b:a', `${kbps}k`, '-ar', String(FIT_MEDIA.audioSampleRate)]
    await runFfmpegBuffered([...FF_BASE, ...mediaInput(sourcePath), ...encode, outputPath], request.signal)
    const { ok, bytes } = await fits(outputPath, maxBytes)
    if (ok) return { method: 'transcode', durationSec }
    lastBytes = bytes
  }
  throw overLimitError(maxBytes, lastBytes)
}
