import type {
  UpdateCheckResult,
  UpdateErrorPayload,
  UpdateInstallResult,
  UpdateProgressPayload,
  UpdateReadyPayload,
} from '../common/records/core'
import { plain, push, record, wrapped } from './member'

export const appUpdate = {
  getLocalVersion: plain<() => string>('app-update:getLocalVersion'),
  check: wrapped<() => UpdateCheckResult>('app-update:check'),
  install: record<(options?: { fallback?: boolean }) => UpdateInstallResult>('app-update:install'),
  retry: wrapped<() => UpdateCheckResult>('app-update:retry'),
  onReady: push<UpdateReadyPayload>('app-update:ready'),
  onProgress: push<UpdateProgressPayload>('app-update:progress'),
  onError: push<UpdateErrorPayload>('app-update:error'),
}
