import { createHash, randomUUID } from 'node:crypto'
import { constants, existsSync } from 'node:fs'
import { access, mkdir, rename, rm } from 'node:fs/promises'
import path from 'node:path'
import { onceFree } from '../../common/once-free.mjs'
import { projectFolder } from '../studio/programs'

/** To be raised when the same recipe gives something else. */
const EDITION = 1
const SHELF = path.join(projectFolder, '.data/sample-media')

/** The shelf, or where the project's folder belongs to someone else, the place for passing things. */
async function writableShelf(work: string): Promise<string> {
  try {
    await mkdir(SHELF, { recursive: true })
    await access(SHELF, constants.W_OK)
    return SHELF
  } catch {
    return work
  }
}

/**
 * Sample media take a while to make and are always the same, so a machine makes them once, and every new data folder
 * gets copies. Answers the folder that `make` has filled, now or earlier.
 */
export async function fromShelf(
  work: string,
  recipe: unknown,
  make: (folder: string) => Promise<void>,
): Promise<string> {
  const name = createHash('sha1')
    .update(JSON.stringify([EDITION, recipe]))
    .digest('hex')
  const known = path.join(SHELF, name)
  if (existsSync(known)) return known
  const shelf = await writableShelf(work)
  const place = path.join(shelf, name)
  const draft = path.join(shelf, `draft-${randomUUID()}`)
  await mkdir(draft)
  try {
    await make(draft)
    // Another start may have been quicker; its set is as good.
    await onceFree(() => rename(draft, place)).catch((failure) => {
      if (!existsSync(place)) throw failure
    })
    return place
  } finally {
    await rm(draft, { recursive: true, force: true })
  }
}
