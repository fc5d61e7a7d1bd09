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
  /** As shown: phone clips are often stored lying, and pixels need not be square; 0 without video. */
  width: number
  height: number
  hasSquarePixels: boolean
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
export interface RichMediaProbe extends MediaProbe {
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
  sample_aspect_ratio?: string
  disposition?: { attached_pic?: number }
  side_data_list?: { side_data_type?: string; rotation?: number }[]
}
interface Printed {
  format?: { start_time?: string; duration?: string; bit_rate?: string; format_name?: string }
  streams?: Stream[]
}

const ENTRIES = [
  'format=duration,bit_rate,format_name',
  'stream=codec_type,codec_name,width,height,avg_frame_rate,r_frame_rate,pix_fmt,color_space,color_transfer,color_primaries,sample_aspect_ratio',
  'stream_disposition=attached_pic',
  'stream_side_data=side_data_type,rotation',
].join(':')

const lower = (text = '') => text.toLowerCase()

/** Reads rates such as "30000/1001"; 0 when there is none. */
export function parseProbeFps(rate = ''): number {
  const [, over, under] = /^([\d.]+)\/([\d.]+)$/.exec(rate) ?? []
  const fps = over && under && Number(under) > 0 ? Number(over) / Number(under) : Number(rate)
  return Number.isFinite(fps) && fps > 0 ? fps : 0
}

/** A hundredth is not seen, and some encoders are off by that much. */
const SQUARE_ENOUGH = 0.01

function shownSize({ width = 0, height = 0, sample_aspect_ratio = '', side_data_list = [] }: Stream) {
  const [across = 0, down = 0] = sample_aspect_ratio.split(':').map(Number)
  const pixel = across > 0 && down > 0 ? across / down : 1
  const hasSquarePixels = Math.abs(pixel - 1) <= SQUARE_ENOUGH
  const shown = hasSquarePixels ? width : Math.round(width * pixel)
  const turned = side_data_list.some(({ rotation = 0 }) => Math.abs(rotation) % 180 === 90)
  return { width: turned ? height : shown, height: turned ? shown : height, hasSquarePixels }
}

async function readMedia(filePath: string) {
  const { stdout } = await runFfprobe(['-v', 'error', '-show_entries', ENTRIES, '-of', 'json', ...mediaInput(filePath)])
  const { format = {}, streams = [] }: Printed = JSON.parse(stdout)
  // Songs carry a picture of their cover.
  const video = streams.find((stream) => stream.codec_type === 'video' && !stream.disposition?.attached_pic)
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

interface Packet {
  pts_time?: string
  dts_time?: string
  duration_time?: string
}
/** Any time behind the end: FFmpeg then reads from the last picture that stands by itself. */
const NEAR_END = ['-read_intervals', '99999%']

/** Pieces of a file's streams, with their times from the file's start. `duration` is what the file says of itself. */
async function readPackets(filePath: string, range: readonly string[], streams: readonly string[] = []) {
  const entries = 'format=start_time,duration:packet=pts_time,dts_time,duration_time'
  const args = ['-v', 'error', ...range, ...streams, '-show_entries', entries, '-of', 'json', ...mediaInput(filePath)]
  const { format, packets = [] }: Pick<Printed, 'format'> & { packets?: Packet[] } = JSON.parse(
    (await runFfprobe(args)).stdout,
  )
  const start = Number(format?.start_time) || 0
  const timed = packets
    .map(({ pts_time, dts_time, duration_time }) => {
      const begins = Number(pts_time ?? dts_time) - start
      return { begins, ends: begins + (Number(duration_time) || 0) }
    })
    .filter(({ begins }) => Number.isFinite(begins))
  return { duration: Number(format?.duration) || 0, packets: timed }
}

const latest = (times: readonly number[]) =>
  times.reduce((most, time) => Math.max(most, time), Number.NEGATIVE_INFINITY)

/**
 * When a video's last picture begins, in seconds from the file's start: sounds often go on behind it, and the file's
 * length is theirs. Undefined where that can't be told.
 */
export async function lastPictureAt(filePath: string): Promise<number | undefined> {
  for (const range of [NEAR_END, []]) {
    const { packets } = await readPackets(filePath, range, ['-select_streams', 'v:0'])
    if (packets.length) return latest(packets.map(({ begins }) => begins))
  }
}

/** How long a moving picture, such as a GIF, takes until it begins again; undefined for a still one. */
export async function loopSecondsOf(filePath: string): Promise<number | undefined> {
  const { packets } = await readPackets(filePath, [], ['-select_streams', 'v:0'])
  return packets.length > 1 ? latest(packets.map(({ ends }) => ends)) : undefined
}

/** Of these the head tells the length, whatever has come of the rest. */
const TELLS_LENGTH = /mp4|matroska/
const MAY_LACK_SECONDS = 1

/** Whether a film is there to its end. FFmpeg reads half a download without a complaint, and players freeze in its middle. */
export async function isWhole(filePath: string, formatName: string): Promise<boolean> {
  if (!TELLS_LENGTH.test(formatName)) return true
  for (const range of [NEAR_END, []]) {
    const { duration, packets } = await readPackets(filePath, range)
    if (duration - latest(packets.map(({ ends }) => ends)) <= MAY_LACK_SECONDS) return true
  }
  return false
}

const kilobits = (rate: string | undefined) => Math.round(Number(rate) / 1000) || 0

export async function probeMedia(filePath: string): Promise<MediaProbe> {
  const { format, duration, colors, averageFps, presence } = await readMedia(filePath)
  return { ...presence, ...colors, duration, fps: averageFps, bitrateKbps: kilobits(format.bit_rate) }
}

export async function probeRich(filePath: string): Promise<RichMediaProbe> {
  const { format, duration, colors, averageFps, baseFps, presence, codecs } = await readMedia(filePath)
  return {
    ...presence,
    ...colors,
    ...codecs,
    duration,
    fps: averageFps || baseFps,
    bitrateKbps: kilobits(format.bit_rate),
    formatName: lower(format.format_name),
  }
}

export async function probeMediaCodecs(filePath: string): Promise<MediaCodecs> {
  const { duration, averageFps, baseFps, presence, codecs } = await readMedia(filePath)
  return { ...presence, ...codecs, durationSec: duration, fps: averageFps || baseFps }
}
