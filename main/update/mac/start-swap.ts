/*
 * Unpacks a downloaded archive, checks the bundle in it against the running one, and launches the
 * script that exchanges them once this process has ended. The installed bundle is not changed
 * here, so a failure at any step leaves it as it was.
 */
import { chmod, mkdir, readdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { defaultError } from '../../../common/errors'
import { lastInstallFile } from '../last-install'
import type { Machine } from '../machine'
import { log } from '../update-log'
import { validateNewBundle } from './bundle'
import { buildSwapScript } from './swap-script'

const DITTO_LIMIT_MS = 5 * 60_000
const XATTR_LIMIT_MS = 30_000

export interface Swap {
  zip: string
  /** The running bundle. */
  app: string
  version: string
  cache: string
}

/** Unpacks the new version beside the old one and starts what will swap them; answers the log of that. */
export async function extractAndStartSwap(swap: Swap, { run, launch }: Machine): Promise<string> {
  const { zip, app, version, cache } = swap
  // Beside the application and so on the same volume, where moving the bundle is a mere rename.
  // The process number and the time keep two tries apart.
  const folder = path.join(path.dirname(app), `.quorix-update-${version}-${process.pid}-${Date.now()}`)
  try {
    await mkdir(folder, { recursive: true })
    log('mac ditto unzip →', folder)
    await run('/usr/bin/ditto', ['-x', '-k', zip, folder], DITTO_LIMIT_MS)
    const name = (await readdir(folder)).find((entry) => entry.endsWith('.app'))
    if (!name) throw defaultError('更新包里没有找到 .app')
    const newApp = path.join(folder, name)
    // Has to come before the launch, since the script moves the bundle without looking into it.
    await validateNewBundle(newApp, app, version, run)
    await run('/usr/bin/xattr', ['-dr', 'com.apple.quarantine', newApp], XATTR_LIMIT_MS).catch(() => undefined)

    await mkdir(cache, { recursive: true })
    const script = path.join(cache, 'swap.sh')
    await writeFile(script, buildSwapScript(), { mode: 0o700 })
    // The mode above only counts for a new file.
    await chmod(script, 0o700)
    const swapLog = path.join(cache, `swap-${version}-${Date.now()}.log`)
    const pid = String(process.pid)
    // The order is that of $1 to $8 in the script; '1' asks it to open the application afterwards.
    await launch('/bin/bash', [script, pid, app, newApp, folder, swapLog, '1', zip, lastInstallFile()])
    log('mac swap helper started:', swapLog)
    return swapLog
  } catch (failure) {
    // After a successful launch the script removes the folder. An error in removing it here is
    // dropped, so that the caller gets the first failure.
    await rm(folder, { recursive: true, force: true }).catch(() => undefined)
    throw failure
  }
}
