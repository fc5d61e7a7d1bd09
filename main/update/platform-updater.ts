import type { UpdateCheckResult, UpdateInstallResult, UpdateMode } from '../../common/records/core'
import type { Send } from '../core/channels'

/** How one system finds and installs newer versions. */
export interface PlatformUpdater {
  register(send: Send): void
  check(): Promise<UpdateCheckResult>
  /** Never rejects: a failure is an answer. `fallback` asks for the way that the user finishes by hand. */
  install(options: { fallback: boolean }): Promise<UpdateInstallResult>
  /** Forgets what is known of an update and checks again. */
  retry(): Promise<UpdateCheckResult>
  startPolling(): void
  /** Plans nothing more, and tells nobody of what is still under way. */
  stop(): void
}

export const DEVELOPMENT_REFUSAL: UpdateInstallResult = { ok: false, error: '开发模式不会安装更新' }

export const noUpdateResult = (localVersion: string, mode: UpdateMode): UpdateCheckResult => ({
  updateAvailable: false,
  ready: false,
  localVersion,
  remoteVersion: localVersion,
  content: [],
  mode,
  canAutoInstall: mode !== 'dmg',
})
