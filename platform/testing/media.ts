import { execFileSync } from 'node:child_process'
import { createReadStream, statSync } from 'node:fs'
import path from 'node:path'
import type { MediaAnswer, MediaRequest } from '../desktop'

export const ffmpeg = () => path.resolve('resources/ffmpeg', `${process.platform}-${process.arch}`, 'ffmpeg')

/** A film whose picture turns from black to white at half time. */
export function makeFilm(file: string, { seconds = 4, size = '64x64', options = [] as string[] } = {}) {
  const half = `d=${seconds / 2}:s=${size}:r=10`
  execFileSync(ffmpeg(), [
    ...['-y', '-v', 'error', '-f', 'lavfi', '-i', `color=black:${half}`, '-f', 'lavfi', '-i', `color=white:${half}`],
    ...['-filter_complex', 'concat=n=2:v=1', '-g', '5', '-pix_fmt', 'yuv420p', '-movflags', '+faststart', ...options],
    file,
  ])
}

/** Serves the files of a folder by name, in ranges. */
export const serveFolder =
  (folder: string) =>
  async ({ url, range }: MediaRequest): Promise<MediaAnswer> => {
    const file = path.join(folder, path.basename(new URL(url).pathname))
    const { size } = statSync(file)
    const [, from, to] = /bytes=(\d+)-(\d*)/.exec(range ?? '') ?? []
    const start = Number(from ?? 0)
    const end = to ? Math.min(Number(to), size - 1) : size - 1
    const headers = { 'content-type': 'video/mp4', 'accept-ranges': 'bytes', 'content-length': String(end - start + 1) }
    if (!from) return { status: 200, headers, body: createReadStream(file) }
    const partial = { ...headers, 'content-range': `bytes ${start}-${end}/${size}` }
    return { status: 206, headers: partial, body: createReadStream(file, { start, end }) }
  }
