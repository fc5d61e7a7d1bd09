// For tests: plain coloured clips with a tone each, and a look at finished films.
import { mkdirSync } from 'node:fs'
import { readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import type { TextStyle } from '../../../../common/records/mix-project'
import type { ExportVariant, VariantSegment, VariantTextClip } from '../../../../common/records/variant'
import { clipFolder } from '../../../testing/test-clips'
import { runFfmpegBuffered } from '../../run-ffmpeg'

export const SIZE = { outputWidth: 270, outputHeight: 480 }
const SAMPLE_RATE = 48000

const made = new Map<string, Promise<string>>()

/** Each once: many tests of a file ask for the same ones. */
function make(name: string, args: string[]): Promise<string> {
  const key = [name, ...args].join(' ')
  const making = made.get(key) ?? makeNew(name, args)
  made.set(key, making)
  return making
}

async function makeNew(name: string, args: string[]): Promise<string> {
  mkdirSync(clipFolder, { recursive: true })
  const file = path.join(clipFolder, name)
  await runFfmpegBuffered(['-y', '-v', 'error', ...args, file])
  return file
}

export const colorClip = (color: string, seconds = 1, { size = '270x480', tone = 0 } = {}): Promise<string> =>
  make(`${color} ${size} ${seconds} ${tone}.mp4`, [
    ...['-f', 'lavfi', '-i', `color=c=${color}:s=${size}:r=30:d=${seconds}`],
    ...(tone ? ['-f', 'lavfi', '-i', `sine=f=${tone}:d=${seconds}`, '-c:a', 'aac'] : []),
    ...['-c:v', 'libx264', '-preset', 'ultrafast', '-qp', '0', '-pix_fmt', 'yuv420p'],
  ])

/** A clip in one of the two ways to write colours, which it tells or keeps to itself. */
export function codedClip(color: string, matrix: 'bt709' | 'smpte170m', size: string, tells: boolean): Promise<string> {
  const picture = `color=c=${color}:s=${size}:r=30:d=0.2,format=gbrp,scale=out_color_matrix=${matrix},format=yuv420p`
  const told = tells ? matrix : 'unknown'
  const tags = `setparams=colorspace=${told}:color_primaries=${told}:color_trc=${told}`
  return make(`${color} ${matrix} ${size} ${tells}.mp4`, [
    ...['-f', 'lavfi', '-i', picture, '-vf', tags, '-c:v', 'libx264', '-preset', 'ultrafast', '-qp', '0'],
  ])
}

/** Of its frames' numbers, which stand in a row of so many black and white fields, the smallest on the right. */
const DIGITS = 10
const FIELD = 16
export const NUMBERED = { outputWidth: DIGITS * FIELD, outputHeight: DIGITS * FIELD }

/** Shows the number of each of its frames all over, and sounds. `change` is FFmpeg's arguments between sources and encoder. */
export const numberedClip = (name: string, fps: number, seconds: number, change: string[] = []): Promise<string> => {
  const bit = `mod(floor(N/pow(2,${DIGITS - 1}-floor(X/${FIELD}))),2)`
  const { outputWidth, outputHeight } = NUMBERED
  const picture = `color=black:s=${outputWidth}x${outputHeight}:r=${fps}:d=${seconds},geq=lum='16+219*${bit}':cb=128:cr=128`
  return make(name, [
    ...['-f', 'lavfi', '-i', picture, '-f', 'lavfi', '-i', `sine=d=${seconds}`, ...change],
    ...['-c:v', 'libx264', '-preset', 'ultrafast', '-g', '25', '-bf', '2', '-pix_fmt', 'yuv420p', '-c:a', 'aac'],
  ])
}

/** The numbers that each frame shows at a height given in percent, in a picture of this width in its middle. */
export async function numbersIn(film: string, height = 50, width = NUMBERED.outputWidth): Promise<number[]> {
  const raw = `${film}.gray`
  const frames = ['-map', '0:v:0', '-fps_mode', 'passthrough', '-f', 'rawvideo', '-pix_fmt', 'gray', raw]
  await runFfmpegBuffered(['-y', '-v', 'error', '-i', film, ...frames])
  const picture = await readFile(raw)
  await rm(raw)
  const { outputWidth, outputHeight } = NUMBERED
  const row = Math.floor((outputHeight * height) / 100) * outputWidth + (outputWidth - width) / 2
  const bits = Array.from({ length: DIGITS }, (_, field) => Math.floor(row + ((field + 0.5) * width) / DIGITS))
  const frameOf = (start: number) => bits.reduce((sum, at) => 2 * sum + Number((picture[start + at] ?? 0) > 128), 0)
  return Array.from({ length: picture.length / outputWidth / outputHeight }, (_, frame) =>
    frameOf(frame * outputWidth * outputHeight),
  )
}

export const toneFile = (frequency: number, seconds = 1): Promise<string> =>
  make(`${frequency} Hz.wav`, ['-f', 'lavfi', '-i', `sine=f=${frequency}:d=${seconds}`])

export const colorPicture = (color: string): Promise<string> =>
  make(`${color}.png`, ['-f', 'lavfi', '-i', `color=c=${color}:s=60x60`, '-frames:v', '1'])

/** Changes its colour every half second, again and again. */
export const blinkingPicture = (...colors: string[]): Promise<string> => {
  const sources = colors.flatMap((color) => ['-f', 'lavfi', '-i', `color=c=${color}:s=60x60:r=10:d=0.5`])
  return make(`${colors}.gif`, [...sources, '-filter_complex', `concat=n=${colors.length}`])
}

export const segment = (url: string, fields: Partial<VariantSegment> = {}): VariantSegment => ({
  ...{ url, materialId: '', storyboardClipId: '', durationSeconds: 1, sourceStart: 0, playbackSpeed: 1 },
  ...{ muted: false, volume: 100, timelineStart: 0, transitionSeconds: 0 },
  ...fields,
})

export const textClip = (text: string, style: Partial<TextStyle> = {}): VariantTextClip => ({
  ...{ id: text, text, timelineStart: 0, timelineDuration: 1, box: { widthPercent: 80, heightPercent: 10 } },
  style: { fontFamily: 'HYYouRanTiJ', ...style } as TextStyle,
})

export const variant = (segments: VariantSegment[], fields: Partial<ExportVariant> = {}): ExportVariant => ({
  ...{ id: 'film', index: 1, segments, textClips: [] },
  durationSeconds: segments.reduce((sum, { durationSeconds }) => sum + durationSeconds, 0),
  ...fields,
})

export interface SeenFilm {
  frames: number
  /** Red, green and blue at a place given in percent. */
  color(seconds: number, x: number, y: number): number[]
  /** Whether a picture holds pixels of about this colour within an area given in percent. */
  has(seconds: number, wanted: readonly number[], top: number, bottom: number): boolean
  /** Strength of a tone, from 0 to about 1. */
  tone(frequency: number, from: number, to: number): number
  /** Of the left side, from -1 to 1. */
  samples: Float32Array
  peak: number
}

export const near = (color: readonly number[], wanted: readonly number[], distance = 30): boolean =>
  color.every((value, channel) => Math.abs(value - (wanted[channel] ?? 0)) <= distance)

export async function watchFilm(film: string, width = SIZE.outputWidth, height = SIZE.outputHeight): Promise<SeenFilm> {
  const [pictures, sounds] = [`${film}.rgb`, `${film}.pcm`]
  const decode = ['-y', '-v', 'error', '-i', film]
  await runFfmpegBuffered([...decode, '-map', '0:v:0', '-f', 'rawvideo', '-pix_fmt', 'rgb24', pictures])
  await runFfmpegBuffered([
    ...decode,
    '-map',
    '0:a:0?',
    '-af',
    'pan=mono|c0=c0',
    '-f',
    'f32le',
    '-ar',
    String(SAMPLE_RATE),
    sounds,
  ]).catch(() => undefined)
  const picture = await readFile(pictures)
  const sound = await readFile(sounds).catch(() => Buffer.alloc(0))
  await Promise.all([pictures, sounds].map((file) => rm(file, { force: true })))
  const samples = new Float32Array(sound.buffer.slice(sound.byteOffset, sound.byteOffset + sound.length))
  const frameBytes = width * height * 3
  const pixel = (seconds: number, x: number, y: number) => {
    const at = Math.floor(seconds * 30 + 0.001) * frameBytes + (y * width + x) * 3
    return [...picture.subarray(at, at + 3)]
  }
  return {
    frames: picture.length / frameBytes,
    color: (seconds, x, y) => pixel(seconds, Math.round((x / 100) * width), Math.round((y / 100) * height)),
    has(seconds, wanted, top, bottom) {
      for (let y = Math.round((top / 100) * height); y < (bottom / 100) * height; y++)
        for (let x = 0; x < width; x++) if (near(pixel(seconds, x, y), wanted, 60)) return true
      return false
    },
    tone(frequency, from, to) {
      let [real, imaginary] = [0, 0]
      const [first, last] = [from, to].map((seconds) => Math.round(seconds * SAMPLE_RATE)) as [number, number]
      for (let at = first; at < last; at++) {
        const angle = (2 * Math.PI * frequency * at) / SAMPLE_RATE
        real += (samples[at] ?? 0) * Math.cos(angle)
        imaginary += (samples[at] ?? 0) * Math.sin(angle)
      }
      return (2 * Math.hypot(real, imaginary)) / (last - first)
    },
    samples,
    peak: samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0),
  }
}
