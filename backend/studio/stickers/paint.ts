import { rm, writeFile } from 'node:fs/promises'
import type { Programs } from '../programs'

/** Turns a drawing into a picture with a transparent ground. */
export async function paint(programs: Programs, svg: string, target: string): Promise<void> {
  const source = `${target}.svg`
  await writeFile(source, svg)
  try {
    await programs.ffmpeg(['-i', source, '-frames:v', '1', target])
  } finally {
    await rm(source, { force: true })
  }
}
