import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from '../core/desktop'
import { cleanupWorkDir, ensureJobDir } from '../media/work-folders'

/** A folder in the user's data that stays. */
export async function keptFolder(name: string): Promise<string> {
  const folder = path.join(desktop().folders.userData, name)
  await mkdir(folder, { recursive: true })
  return folder
}

/** Runs a job in a folder of its own, which is gone afterwards, whatever happened. */
export async function inWorkFolder<T>(work: (folder: string) => Promise<T>): Promise<T> {
  const folder = await ensureJobDir()
  try {
    return await work(folder)
  } finally {
    await cleanupWorkDir(folder)
  }
}
