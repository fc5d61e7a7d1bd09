// What became of the last installation. It ends after this process, so the next one tells the user.
import { readFile, rm } from 'node:fs/promises'
import path from 'node:path'
import { desktop } from '../core/desktop'

/** Any other text stands there while a new version starts. */
const FAILURES: Record<string, string> = {
  timeout: '更新没有完成：应用没有及时退出，请重试',
  move: '更新没有完成：无法替换应用，请检查权限后重试',
  start: '新版本无法启动，已恢复原来的版本',
  installer: '更新没有完成：安装程序没有成功，请重试',
}

export const lastInstallFile = (): string => path.join(desktop().folders.userData, 'last-install')

const readOutcome = () =>
  readFile(lastInstallFile(), 'utf8').then(
    (text) => text.trim(),
    () => '',
  )

/** To be called when a page has loaded: a new version that takes the file away is kept. */
export async function confirmStart(): Promise<void> {
  if (!FAILURES[await readOutcome()]) await rm(lastInstallFile(), { force: true })
}

/** The failure that the user has not been told yet. */
export async function takeFailedInstall(): Promise<string | undefined> {
  const failure = FAILURES[await readOutcome()]
  if (failure) await rm(lastInstallFile(), { force: true })
  return failure
}
