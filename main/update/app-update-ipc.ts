import { objects } from '../../bridge/objects'
import { defaultError } from '../../common/errors'
import type { UpdateCheckResult } from '../../common/records/core'
import { handle, type Send } from '../core/channels'
import { desktop } from '../core/desktop'
import { reasonOf } from '../core/failures'
import { onPageLoaded } from '../core/window'
import { confirmStart, takeFailedInstall } from './last-install'
import { MacUpdater } from './mac/mac-updater'
import type { PlatformUpdater } from './platform-updater'
import { formatError, warn } from './update-log'
import { WinUpdater } from './windows/win-updater'

const UNSUPPORTED = '当前平台不支持自动更新'

/** The others have none. */
export function platformUpdater(platform = process.platform): PlatformUpdater | undefined {
  if (platform === 'darwin') return new MacUpdater()
  if (platform === 'win32') return new WinUpdater()
}

export function registerAppUpdateIpc(send: Send, updater = platformUpdater()): void {
  updater?.register(send)
  const tell = (message: string) => send(objects.appUpdate.onError, { message, retryable: true })
  const answer = async (name: string, work: (updater: PlatformUpdater) => Promise<UpdateCheckResult>) => {
    if (!updater) throw defaultError(UNSUPPORTED)
    try {
      return await work(updater)
    } catch (failure) {
      warn(`${name} failed:`, formatError(failure))
      tell(reasonOf(failure))
      throw failure
    }
  }
  handle(objects.appUpdate.getLocalVersion, () => desktop().version)
  handle(objects.appUpdate.check, async () => {
    const result = await answer('check', (known) => known.check())
    // The dialog asks once, when it is there to show what the last process could not tell any more.
    const failure = desktop().packaged && (await takeFailedInstall())
    if (failure) tell(failure)
    return result
  })
  handle(objects.appUpdate.retry, () => answer('retry', (known) => known.retry()))
  handle(
    objects.appUpdate.install,
    async (_page, options) =>
      updater?.install({ fallback: options?.fallback === true }) ?? { ok: false, error: UNSUPPORTED },
  )

  desktop().onQuitting(() => updater?.stop())
  onPageLoaded(() => {
    if (!desktop().packaged || !updater) return
    confirmStart().catch((failure) => warn('confirm start failed:', formatError(failure)))
    updater.startPolling()
  })
}
