import { existsSync } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from '../core/desktop'
import { type PlatformName, sharePlatforms } from './platforms'

/** Where the application itself keeps the jar that it harvests; the user's own jar beside it is never written. */
const ownJar = () => path.join(desktop().folders.userData, 'cookies', 'douyin-auto.txt')
export const workingJar = (platform: PlatformName) => path.resolve('cookies', `${platform}.txt`)

/** The cookie file to visit a platform with; undefined without one. */
export function findCookieFile(platform: PlatformName): string | undefined {
  const named = process.env[sharePlatforms[platform].cookieVariable]?.trim()
  const places = [
    named,
    path.join(desktop().folders.userData, 'cookies', `${platform}.txt`),
    workingJar(platform),
    platform === 'douyin' ? ownJar() : undefined,
  ]
  return places.find((file) => file && existsSync(file))
}

/** An installed application often starts in a folder that it cannot write. */
export async function harvestTarget(wanted: string): Promise<string> {
  const folder = path.dirname(wanted)
  const trial = path.join(folder, `.quorix-${process.pid}`)
  try {
    await mkdir(folder, { recursive: true })
    await writeFile(trial, '')
    await rm(trial)
    return wanted
  } catch {
    return ownJar()
  }
}
