// Window, updates, logs and feedback.
import type { Answer } from '../common/records/compose'
import type {
  ApiLogEntry,
  ImageBytes,
  RendererErrorReport,
  UpdateCheckResult,
  UpdateErrorPayload,
  UpdateInstallResult,
  UpdateProgressPayload,
  UpdateReadyPayload,
} from '../common/records/core'
import { message, plain, push, record, wrapped } from './member'

export const api = {
  toggleMaximize: plain<() => { maximized: boolean }>('window:toggleMaximize'),
  setTitleBarOverlay:
    plain<(overlay: { color: string; symbolColor: string; height?: number }) => void>('window:setTitleBarOverlay'),
  /** `ask` false: run the hooks before quitting without asking the user. */
  onCloseRequest: push<{ ask: boolean }>('app:close-request'),
  closeDialogShown: message('app:close-shown'),
  respondClose: message<boolean>('app:close-response'),
}

export const appUpdate = {
  getLocalVersion: plain<() => string>('app-update:getLocalVersion'),
  check: wrapped<() => UpdateCheckResult>('app-update:check'),
  install: record<(options?: { fallback?: boolean }) => UpdateInstallResult>('app-update:install'),
  retry: wrapped<() => UpdateCheckResult>('app-update:retry'),
  onReady: push<UpdateReadyPayload>('app-update:ready'),
  onProgress: push<UpdateProgressPayload>('app-update:progress'),
  onError: push<UpdateErrorPayload>('app-update:error'),
}

export const apiLog = { onLog: push<ApiLogEntry>('api:log') }

export const appLog = {
  openDir: record<() => Answer<object>>('app-log:openDir'),
  reportError: message<RendererErrorReport>('app-log:renderer-error'),
}

export const feedback = {
  submit: wrapped<(report: { content: string; images: ImageBytes[] }) => { id: number }>('feedback:submit'),
  readClipboardImage: wrapped<() => ImageBytes | null>('feedback:readClipboardImage'),
}
