import { objects } from '../../bridge/objects'
import { defaultError } from '../../common/errors'
import type { UpdateCheckResult, UpdateMode } from '../../common/records/core'
import { handle } from '../core/channels'
import { desktop } from '../core/desktop'

/** How a platform installs updates; the others have no updater. */
const UPDATE_MODES: Partial<Record<NodeJS.Platform, UpdateMode>> = { darwin: 'zip', win32: 'nsis' }

export function registerAppUpdateIpc(): void {
  const mode = UPDATE_MODES[process.platform]
  const check = () => {
    if (!mode) throw defaultError('当前平台不支持自动更新')
    if (desktop().packaged) throw defaultError('自动更新尚未开放')
    return noUpdateResult(desktop().version, mode)
  }
  handle(objects.appUpdate.getLocalVersion, () => desktop().version)
  handle(objects.appUpdate.check, check)
  handle(objects.appUpdate.retry, check)
  handle(objects.appUpdate.install, () => {
    if (!mode) return { ok: false, error: '当前平台不支持自动更新' }
    return { ok: false, error: desktop().packaged ? '自动更新尚未开放' : '开发模式不会安装更新' }
  })
}

const noUpdateResult = (localVersion: string, mode: UpdateMode): UpdateCheckResult => ({
  updateAvailable: false,
  ready: false,
  localVersion,
  remoteVersion: localVersion,
  content: [],
  mode,
  canAutoInstall: mode !== 'dmg',
})
