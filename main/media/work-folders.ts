// Each media job works in a fresh folder of its own; who is given the folder removes it.
import { randomUUID } from 'node:crypto'
import { existsSync, readdirSync } from 'node:fs'
import { mkdir, readdir, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import { type FilmFolder, filmFolder } from '../core/kept-folder'
import { COMPOSITION_FILE_PATTERN, getCompositionFolder, isMaterialStill } from './composition-folder'

export const WORK_AREAS: readonly FilmFolder[] = ['cloud-media', 'media-normalize', 'media-fit', 'cloud-work']

async function freshFolder(area: FilmFolder, name: string = randomUUID()): Promise<string> {
  const folder = path.join(filmFolder(area), name)
  await mkdir(folder, { recursive: true })
  return folder
}

/** For covers, thumbnails and waveforms. */
export const ensureAssetWorkDir = (prefix: 'video' | 'audio' | 'image') =>
  freshFolder('cloud-media', `${prefix}-${randomUUID()}`)
/** For copies in the house format. */
export const ensureWorkDir = () => freshFolder('media-normalize')
/** For copies made smaller. */
export const ensureFitDir = () => freshFolder('media-fit')

const COMPOSITION_MAX_AGE_MS = 3 * 24 * 60 * 60 * 1000

/** Deletes films and covers that are three days old. Never fails. */
export async function pruneCompositionFolder(folder: string): Promise<void> {
  const names = await readdir(folder).catch(() => [])
  await Promise.all(
    names
      .filter((name) => COMPOSITION_FILE_PATTERN.test(name))
      .map(async (name) => {
        const file = path.join(folder, name)
        const found = await stat(file).catch(() => undefined)
        if (found?.isFile() && Date.now() - found.mtimeMs > COMPOSITION_MAX_AGE_MS)
          await rm(file, { force: true }).catch(() => undefined)
      }),
  )
}

const contentOf = (place: string) => (existsSync(place) ? readdirSync(place).map((name) => path.join(place, name)) : [])

/**
 * Jobs that the end of the application cut off have left copies of whole films, and films that no page knows any more
 * lie where they were rendered. To be called before the first new job.
 */
export async function removeAbandonedWork(): Promise<void> {
  const folder = getCompositionFolder()
  const films = contentOf(folder).filter((place) => !isMaterialStill(place))
  await Promise.all([...WORK_AREAS.map(filmFolder).flatMap(contentOf), ...films].map(cleanupWorkDir))
  await pruneCompositionFolder(folder)
}

/** Never fails; a folder that is in use stays behind. */
export async function cleanupWorkDir(folder?: string): Promise<void> {
  if (folder) await rm(folder, { recursive: true, force: true }).catch(() => undefined)
}
export { cleanupWorkDir as cleanupFitDir, cleanupWorkDir as cleanupNormalizeDir }

/** Runs the work in a folder; a failure removes the folder before it is passed on. */
export async function keepOnSuccess<T>(folder: string, work: (folder: string) => Promise<T>): Promise<T> {
  try {
    return await work(folder)
  } catch (failure) {
    await cleanupWorkDir(folder)
    throw failure
  }
}

async function inPassingFolder<T>(folder: string, work: (folder: string) => Promise<T>): Promise<T> {
  try {
    return await work(folder)
  } finally {
    await cleanupWorkDir(folder)
  }
}

/** Runs a job in a folder of its own, which is gone afterwards, whatever happened. */
export const inWorkFolder = async <T>(work: (folder: string) => Promise<T>): Promise<T> =>
  inPassingFolder(await freshFolder('cloud-work'), work)

/** Runs the work in a short-lived folder beside a file, on the same disk, so that its result can be moved into place. */
export async function besideFile<T>(
  filePath: string,
  prefix: string,
  work: (folder: string) => Promise<T>,
): Promise<T> {
  const folder = path.join(path.dirname(filePath), `${prefix}${randomUUID()}`)
  await mkdir(folder, { recursive: true })
  return inPassingFolder(folder, work)
}
