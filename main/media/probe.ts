import { mediaInput } from './media-input'
import { runFfprobe } from './run-ffmpeg'

/** How a video's picture is coded, in lower case; empty where the file does not say. */
export interface ColorTags {
  pixFmt: string
  colorTransfer: string
  colorPrimaries: string
  colorSpace: string
  dolbyVision: boolean
}
interface Picture {
  /** As shown, which for phone clips is often the stored picture turned by 90 degrees; 0 without video. */
  width: number
  height: number
  /** 0 when unknown. */
  fps: number
  hasVideo: boolean
  hasAudio: boolean
}
export interface MediaProbe extends Picture, ColorTags {
  /** In seconds; 0 when unknown. */
  duration: number
  bitrateKbps: number
}
export interface RichMediaProbe extends Picture, ColorTags {
  duration: number
  videoCodec: string
  audioCodec: string
  /** The container's names, separated by commas. */
  formatName: string
}
export interface MediaCodecs extends Picture {
  durationSec: number
  videoCodec: string
  audioCodec: string
}

interface Stream {
  codec_type?: string
  codec_name?: string
  width?: number
  height?: number
  avg_frame_rate?: string
  r_frame_rate?: string
  pix_fmt?: string
  color_space?: string
  color_transfer?: string
  color_primaries?: string
  side_data_list?: { side_data_type?: string; rotation?: number }[]
}
interface Printed {
  format?: { duration?: string; bit_rate?: string; format_name?: string }
  streams?: Stream[]
}

const ENTRIES = [
  'format=duration,bit_rate,format_name',
  'stream=codec_type,codec_name,width,height,avg_frame_rate,r_frame_rate,pix_fmt,color_space,color_transfer,color_primaries',
  'stream_side_data=side_data_type,rotation',
].join(':')

const lower = (text = '') => text.toLowerCase()

/** Reads rates such as "30000/1001"; 0 when there is none. */
export function parseProbeFps(rate = ''): number {
  const [, over, under] = /^([\d.]+)\/([\d.]+)$/.exec(rate) ?? []
  const fps = over && under && Number(under) > 0 ? Number(over) / Number(under) : Number(rate)
  return Number.isFinite(fps) && fps > 0 ? fps : 0
}

function shownSize({ width = 0, height = 0, side_data_list = [] }: Stream): { width: number; height: number } {
  const turned = side_data_list.some(({ rotation = 0 }) => Math.abs(rotation) % 180 === 90)
  return turned ? { width: height, height: width } : { width, height }
}

async function readMedia(filePath: string) {
  const { stdout } = await runFfprobe(['-v', 'error', '-show_entries', ENTRIES, '-of', 'json', ...mediaInput(filePath)])
  const { format = {}, streams = [] }: Printed = JSON.parse(stdout)
  const video = streams.find((stream) => stream.codec_type === 'video')
  const audio = streams.find((stream) => stream.codec_type === 'audio')
  const colors: ColorTags = {
    pixFmt: lower(video?.pix_fmt),
    colorTransfer: lower(video?.color_transfer),
    colorPrimaries: lower(video?.color_primaries),
    colorSpace: lower(video?.color_space),
    dolbyVision: (video?.side_data_list ?? []).some(({ side_data_type }) => /dolby/i.test(side_data_type ?? '')),
  }
  return {
    format,
    duration: Number(format.duration) || 0,
    colors,
    averageFps: parseProbeFps(video?.avg_frame_rate),
    baseFps: parseProbeFps(video?.r_frame_rate),
    presence: { ...shownSize(video ?? {}), hasVideo: video !== undefined, hasAudio: audio !== undefined },
    codecs: { videoCodec: lower(video?.codec_name), audioCodec: lower(audio?.codec_name) },
  }
}

interface Packets {
  format?: { start_time?: string }
  packets?: { pts_time?: string; dts_time?: string }[]
}
/** Any time behind the end: FFmpeg then reads from the last picture that stands by itself. */
const NEAR_END = ['-read_intervals', '99999%']

/**
 * When a video's last picture begins, in seconds from the file's start: sounds often go on behind it, and the file's
 * length is theirs. Undefined where that can't be told.
 */
export async function lastPictureAt(filePath: string): Promise<number | undefined> {
  const wanted = ['-select_streams', 'v:0', '-show_entries', 'format=start_time:packet=pts_time,dts_time']
  for (const range of [NEAR_END, []]) {
    const args = ['-v', 'error', ...range, ...wanted, '-of', 'json', ...mediaInput(filePath)]
    const { format, packets = [] }: Packets = JSON.parse((await runFfprobe(args)).stdout)
    const times = packets.map(({ pts_time, dts_time }) => Number(pts_time ?? dts_time)).filter(Number.isFinite)
    if (times.length) return Math.max(...times) - (Number(format?.start_time) || 0)
  }
}

export async function probeMedia(filePath: string): Promise<MediaProbe> {
  const { format, duration, colors, averageFps, presence } = await readMedia(filePath)
  return {
    ...presence,
    ...colors,
    duration,
    fps: averageFps,
    bitrateKbps: Math.round(Number(format.bit_rate) / 1000) || 0,
  }
}

export async function probeRich(filePath: string): Promise<RichMediaProbe> {
  const { format, duration, colors, averageFps, baseFps, presence, codecs } = await readMedia(filePath)
  return {
    ...presence,
    ...colors,
    ...codecs,
    duration,
    fps: averageFps || baseFps,
    formatName: lower(format.format_name),
  }
}

export async function probeMediaCodecs(filePath: string): Promise<MediaCodecs> {
  const { duration, averageFps, baseFps, presence, codecs } = await readMedia(filePath)
  return { ...presence, ...codecs, durationSec: duration, fps: averageFps || baseFps }
}
