import path from 'node:path'
import { runFfmpegBuffered } from '../../media/run-ffmpeg'
import { clipFolder } from '../../testing/test-clips'

const PICTURE = ['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p']

/** A film of the house format, or a sound alone by the name's ending. The folder goes with the tests of the file. */
export async function smallFilm(name: string, seconds = 2, { silent = false } = {}): Promise<string> {
  const file = path.join(clipFolder, name)
  const hasPicture = name.endsWith('.mp4')
  const sources = [
    ...(hasPicture ? [`testsrc2=s=64x64:r=30:d=${seconds}`] : []),
    ...(silent ? [] : [`sine=d=${seconds}`]),
  ]
  const inputs = sources.flatMap((source) => ['-f', 'lavfi', '-i', source])
  await runFfmpegBuffered(['-y', '-v', 'error', ...inputs, ...(hasPicture ? PICTURE : []), file])
  return file
}
