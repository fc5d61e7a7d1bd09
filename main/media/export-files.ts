// Finished files on their way into folders of the user's. A file or folder that is there already is never replaced.
import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { constants, copyFile, mkdir, open, rename, rm } from 'node:fs/promises'
import path from 'node:path'
import { describeFailure } from '../core/failures'

const LAST_SUFFIX = 999

/** Makes a text safe as the name of a file or folder. */
export function sanitizeFilename(value: string): string {
  const safe = value.replace(/[\\/:*?"<>|]+/g, '_').trim()
  return /^\.+$/.test(safe) ? '_' : safe || 'quorix-mix.mp4'
}

/** Creates the folder, or the first of "-2", "-3" … that does not exist yet. */
export async function createUniqueFolder(target: string): Promise<string> {
  let folder = target
  for (let suffix = 2; existsSync(folder) && suffix <= LAST_SUFFIX; suffix++) folder = `${target}-${suffix}`
  await mkdir(folder, { recursive: true })
  return folder
}

/** A new folder named after the local time, such as "混剪成片-20250307-090502". */
export function createExportFolder(base: string, now = new Date()): Promise<string> {
  const digits = (value: number) => String(value).padStart(2, '0')
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()].map(digits).join('')
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(digits).join('')
  return createUniqueFolder(path.join(base, `混剪成片-${date}-${time}`))
}

/** Takes a free name by creating an empty file: `name`, or with "-2", "-3" … before the ending. */
async function claimName(folder: string, name: string): Promise<string> {
  const { name: stem, ext } = path.parse(name)
  for (let suffix = 1; ; suffix++) {
    const target = path.join(folder, suffix === 1 ? name : `${stem}-${suffix}${ext}`)
    try {
      const file = await open(target, 'wx')
      await file.close()
      return target
    } catch (failure) {
      if ((failure as NodeJS.ErrnoException).code !== 'EEXIST') throw describeFailure(failure)
    }
  }
}

/** Copies beside the target and moves the whole file into place, so that a failure leaves no half one and no old one is lost. */
export async function copyIntoPlace(sourcePath: string, targetPath: string): Promise<void> {
  const draft = path.join(path.dirname(targetPath), `.${randomUUID()}.part`)
  try {
    await copyFile(sourcePath, draft, constants.COPYFILE_FICLONE)
    await rename(draft, targetPath)
  } catch (failure) {
    await rm(draft, { force: true }).catch(() => undefined)
    throw describeFailure(failure)
  }
}

async function intoFolder(folder: string, name: string, put: (target: string) => Promise<void>): Promise<string> {
  const target = await claimName(folder, name)
  try {
    await put(target)
    return target
  } catch (failure) {
    await rm(target, { force: true }).catch(() => undefined)
    throw failure
  }
}

/** Answers where the copy lies. */
export const copyIntoFolder = (sourcePath: string, folder: string, name: string): Promise<string> =>
  intoFolder(folder, name, (target) => copyIntoPlace(sourcePath, target))

export const moveIntoFolder = (sourcePath: string, folder: string, name: string): Promise<string> =>
  intoFolder(folder, name, async (target) => {
    try {
      await rename(sourcePath, target)
    } catch {
      // Another disk.
      await copyIntoPlace(sourcePath, target)
      await rm(sourcePath, { force: true })
    }
  })
