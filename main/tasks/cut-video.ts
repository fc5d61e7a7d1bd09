// Pieces of videos as files of their own.
import { bestH264Encoder, h264EncoderArgs } from '../media/h264-encoders'
import { mediaInput } from '../media/media-input'
import type { MediaProbe } from '../media/probe'
import { runFfmpegBuffered } from '../media/run-ffmpeg'

const SOFTWARE = 'libx264'
const LONGEST_EDGE = 1920
const MAX_KBPS = 14_000
const MIN_KBPS = 1200

export interface Cut {
  source: string
  /** Of the source. */
  probe: MediaProbe
  output: string
  startSec: number
  lengthSec: number
  /** The most that the piece may have. */
  maxKbps?: number
}

/** Cuts exactly, so it encodes anew: H.264 and AAC, 30 frames a second, at most Full HD. */
export async function cutVideo({ source, probe, output, startSec, lengthSec, maxKbps = MAX_KBPS }: Cut): Promise<void> {
  const { width, height, bitrateKbps } = probe
  const size =
    Math.max(width, height) > LONGEST_EDGE
      ? `scale=${LONGEST_EDGE}:${LONGEST_EDGE}:force_original_aspect_ratio=decrease:force_divisible_by=2`
      : 'scale=trunc(iw/2)*2:trunc(ih/2)*2'
  const kbps = Math.max(MIN_KBPS, Math.min(bitrateKbps || MAX_KBPS, MAX_KBPS, maxKbps))
  // Even to seek to the beginning leaves out what is heard before the first picture.
  const place = startSec > 0 ? ['-ss', startSec.toFixed(6)] : []
  const encodeWith = (encoder: string) =>
    runFfmpegBuffered([
      ...['-y', '-v', 'error', ...place, ...mediaInput(source), '-t', lengthSec.toFixed(6)],
      ...['-map', '0:v:0', '-map', '0:a:0?', '-vf', `${size},fps=30`],
      ...h264EncoderArgs(encoder, kbps),
      ...['-c:a', 'aac', '-b:a', '128k', '-ar', '44100', '-movflags', '+faststart', output],
    ])
  const encoder = await bestH264Encoder()
  try {
    await encodeWith(encoder)
  } catch (failure) {
    // A hardware encoder may be listed without its device.
    if (encoder === SOFTWARE) throw failure
    await encodeWith(SOFTWARE)
  }
}
