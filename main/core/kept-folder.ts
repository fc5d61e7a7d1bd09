import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from './desktop'

/** A folder in the user's data that stays. */
export async function keptFolder(name: string): Promise<string> {
  const folder = path.join(desktop().folders.userData, name)
  await mkdir(folder, { recursive: true })
  return folder
}
