// Each media job works in a fresh folder of its own; who is given the folder removes it.
import { randomUUID } from 'node:crypto'
import { existsSync, readdirSync } from 'node:fs'
import { mkdir, rm } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from '../core/desktop'

const AREAS = ['cloud-media', 'media-normalize', 'media-fit', 'cloud-work', 'film-fonts'] as const
const areaPath = (area: (typeof AREAS)[number]) => path.join(desktop().folders.userData, area)

async function freshFolder(area: (typeof AREAS)[number], name: string = randomUUID()): Promise<string> {
  const folder = path.join(areaPath(area), name)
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
/** For the fonts of films while a batch renders. */
export const ensureFontDir = () => freshFolder('film-fonts')
/** For everything else that a cloud job makes. */
export const ensureJobDir = () => freshFolder('cloud-work')

/** Jobs that the end of the application cut off have left copies of whole films. To be called before the first new job. */
export async function removeAbandonedWork(): Promise<void> {
  const places = AREAS.map(areaPath).filter(existsSync)
  const left = places.flatMap((place) => readdirSync(place).map((name) => path.join(place, name)))
  await Promise.all(left.map(cleanupWorkDir))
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

/** Runs the work in a short-lived folder beside a file, on the same disk, so that its result can be moved into place. */
export async function besideFile<T>(
  filePath: string,
  prefix: string,
  work: (folder: string) => Promise<T>,
): Promise<T> {
  const folder = path.join(path.dirname(filePath), `${prefix}${randomUUID()}`)
  await mkdir(folder, { recursive: true })
  try {
    return await work(folder)
  } finally {
    await cleanupWorkDir(folder)
  }
}
