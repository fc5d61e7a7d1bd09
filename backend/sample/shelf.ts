import { createHash, randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, rename, rm } from 'node:fs/promises'
import path from 'node:path'
import { projectFolder } from '../studio/programs'

/** To be raised when the same recipe gives something else. */
const EDITION = 1
const SHELF = path.join(projectFolder, '.data/sample-media')

/**
 * Sample media take a while to make and are always the same, so a machine makes them once, and every new data folder
 * gets copies. Answers the folder that `make` has filled, now or earlier.
 */
export async function fromShelf(recipe: unknown, make: (folder: string) => Promise<void>): Promise<string> {
  const name = createHash('sha1')
    .update(JSON.stringify([EDITION, recipe]))
    .digest('hex')
  const place = path.join(SHELF, name)
  if (existsSync(place)) return place
  const draft = path.join(SHELF, `draft-${randomUUID()}`)
  await mkdir(draft, { recursive: true })
  try {
    await make(draft)
    // Another start may have been quicker; its set is as good.
    await rename(draft, place).catch((failure) => {
      if (!existsSync(place)) throw failure
    })
    return place
  } finally {
    await rm(draft, { recursive: true, force: true })
  }
}
