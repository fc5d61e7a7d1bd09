import { readdir, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import { keptFolder } from '../core/kept-folder'

const MAX_AGE_MS = 3 * 24 * 3600_000

/** Holds videos whose paths the pages were given; those older than three days are removed here. */
export async function downloadsFolder(): Promise<string> {
  const folder = await keptFolder('downloads')
  const oldest = Date.now() - MAX_AGE_MS
  for (const name of await readdir(folder)) {
    const file = path.join(folder, name)
    const modified = await stat(file).then(
      ({ mtimeMs }) => mtimeMs,
      () => oldest,
    )
    if (modified < oldest) await rm(file, { recursive: true, force: true }).catch(() => undefined)
  }
  return folder
}
