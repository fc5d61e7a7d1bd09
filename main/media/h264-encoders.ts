// H.264 encoders of short jobs: uploads that must shrink, clips that are cut out. The render chooses its own.
import { runFfmpegBuffered } from './run-ffmpeg'

const SOFTWARE = 'libx264'
const HARDWARE: Record<string, string[]> = {
  darwin: ['h264_videotoolbox'],
  win32: ['h264_nvenc', 'h264_qsv', 'h264_amf'],
}
export const MIN_VIDEO_KBPS = 350

let encoderListingPromise: Promise<string> | undefined

/** FFmpeg's own list of encoders, asked for once; empty when that fails. */
export function loadEncoderListing(): Promise<string> {
  encoderListingPromise ??= runFfmpegBuffered(['-hide_banner', '-encoders']).then(
    ({ stdout }) => stdout,
    () => '',
  )
  return encoderListingPromise
}

/** The encoders to try, in order. A listed one can still fail for want of a device. */
export async function resolveVideoEncoders(platform: string = process.platform): Promise<string[]> {
  const candidates = HARDWARE[platform]
  if (!candidates) return [SOFTWARE]
  const listing = await loadEncoderListing()
  const listed = candidates.find((encoder) => listing.includes(encoder))
  return listed ? [listed, SOFTWARE] : [SOFTWARE]
}

export const bestH264Encoder = async (): Promise<string> => (await resolveVideoEncoders())[0] ?? SOFTWARE

const SETTINGS: Record<string, string[]> = {
  h264_videotoolbox: ['-profile:v', 'high'],
  h264_nvenc: ['-preset', 'p4', '-rc', 'vbr'],
  h264_qsv: ['-preset', 'veryfast'],
  h264_amf: ['-quality', 'quality', '-rc', 'vbr_peak'],
}

export function h264EncoderArgs(encoder: string, kbps: number): string[] {
  const target = Number.isFinite(kbps) && kbps > 0 ? kbps : MIN_VIDEO_KBPS
  const rate = (factor: number) => `${Math.max(1, Math.round(target * factor))}k`
  const settings = SETTINGS[encoder]
  return [
    ...['-c:v', settings ? encoder : SOFTWARE, ...(settings ?? ['-preset', 'veryfast'])],
    ...['-b:v', rate(1), '-maxrate', rate(1.1), '-bufsize', rate(2), '-pix_fmt', 'yuv420p'],
  ]
}
