import { execFileSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import path from 'node:path'
import { ffmpeg } from './media'

const PART_SECONDS = 10
const MBIT_PER_SECOND = 14

/** A film as phones make it, upright in full HD, of about the given size: one short part, many times over. */
export function makeBigFilm(folder: string, megabytes: number): string {
  const part = path.join(folder, 'part.mp4')
  const rate = `${MBIT_PER_SECOND}M`
  execFileSync(ffmpeg(), [
    ...['-y', '-v', 'error', '-f', 'lavfi', '-i', `testsrc2=s=1080x1920:r=30:d=${PART_SECONDS},noise=alls=40:allf=t`],
    ...['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p', '-g', '30'],
    ...['-b:v', rate, '-minrate', rate, '-maxrate', rate, '-bufsize', rate, part],
  ])
  const times = Math.ceil(megabytes / ((PART_SECONDS * MBIT_PER_SECOND) / 8))
  const list = path.join(folder, 'list.txt')
  writeFileSync(list, "file 'part.mp4'\n".repeat(times))
  const film = path.join(folder, 'film.mp4')
  execFileSync(ffmpeg(), ['-y', '-v', 'error', '-f', 'concat', '-safe', '0', '-i', list, '-c', 'copy', film])
  return film
}
