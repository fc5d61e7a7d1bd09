// Looks into finished films: length, size, pictures and sound.
import { execFile } from 'node:child_process'
import path from 'node:path'
import { promisify } from 'node:util'

export const findProgram = (name: 'ffmpeg' | 'ffprobe') =>
  path.resolve(`resources/ffmpeg/${process.platform}-${process.arch}/${name}`)

async function run(name: 'ffmpeg' | 'ffprobe', args: string[]): Promise<{ stdout: Buffer; stderr: string }> {
  const { stdout, stderr } = await promisify(execFile)(findProgram(name), args, {
    encoding: 'buffer',
    maxBuffer: 1 << 28,
  })
  return { stdout, stderr: stderr.toString() }
}

export interface FilmFacts {
  width: number
  height: number
  frames: number
  seconds: number
  loudestDb: number
  /** Of every decoded picture and sample; equal films have equal ones. */
  digest: string
}

export async function factsOf(file: string): Promise<FilmFacts> {
  const entries = 'stream=width,height:format=duration'
  const asked = ['-v', 'error', '-select_streams', 'v:0', '-show_entries', entries, '-of', 'json', file]
  const every = ['-progress', 'pipe:2', '-i', file, '-fps_mode', 'passthrough', '-af', 'volumedetect', '-f', 'md5', '-']
  const [probe, { stdout, stderr }] = await Promise.all([run('ffprobe', asked), run('ffmpeg', every)])
  const { streams, format } = JSON.parse(probe.stdout.toString())
  return {
    width: streams[0].width,
    height: streams[0].height,
    frames: Number(/.*^frame=(\d+)$/ms.exec(stderr)?.[1]),
    seconds: Number(format.duration),
    loudestDb: Number(/max_volume: (\S+) dB/.exec(stderr)?.[1]),
    digest: stdout.toString().trim(),
  }
}

export interface Picture {
  width: number
  height: number
  /** Three bytes a pixel. */
  pixels: Uint8Array
}

export async function pictureAt(file: string, seconds: number, [width, height]: readonly [number, number]) {
  // FFmpeg's usual way is quicker, and some steps off in every colour.
  const scale = `scale=${width}:${height}:flags=accurate_rnd+full_chroma_int`
  const frame = ['-vf', scale, '-frames:v', '1', '-f', 'rawvideo', '-pix_fmt', 'rgb24', '-']
  const { stdout } = await run('ffmpeg', ['-v', 'error', '-ss', seconds.toFixed(3), '-i', file, ...frame])
  return { width, height, pixels: stdout } satisfies Picture
}

/** How many pixels of a band of rows (as parts of the height) come close to a colour. */
export function countColour(
  { width, height, pixels }: Picture,
  [red, green, blue]: readonly [number, number, number],
  [from, to]: readonly [number, number] = [0, 1],
): number {
  let count = 0
  for (let at = Math.floor(from * height) * width * 3; at < Math.floor(to * height) * width * 3; at += 3) {
    const distance =
      Math.abs((pixels[at] ?? 0) - red) +
      Math.abs((pixels[at + 1] ?? 0) - green) +
      Math.abs((pixels[at + 2] ?? 0) - blue)
    if (distance < 60) count++
  }
  return count
}

/** Between two pictures of one size, from 0 to 255. */
export function meanDifference({ pixels: first }: Picture, { pixels: second }: Picture): number {
  return first.reduce((sum, value, at) => sum + Math.abs(value - (second[at] ?? 0)), 0) / first.length
}

/** The pitch of a pure tone that is heard there, in hertz. */
export async function toneAt(file: string, seconds: number): Promise<number> {
  const rate = 16_000
  const part = ['-ss', seconds.toFixed(3), '-t', '0.5', '-i', file, '-vn', '-ac', '1', '-ar', String(rate)]
  const { stdout } = await run('ffmpeg', ['-v', 'error', ...part, '-f', 's16le', '-'])
  const samples = new Int16Array(stdout.buffer.slice(stdout.byteOffset, stdout.byteOffset + stdout.length))
  const rises = samples.reduce((count, value, at) => count + Number(value >= 0 && (samples[at - 1] ?? 0) < 0), 0)
  return (rises * rate) / samples.length
}
