/** An image on its way between pages and main process. */
export interface ImageBytes {
  name: string
  mime: string
  bytes: Uint8Array
}

/** One backend call as the API log keeps it; payloads are redacted and shortened. */
export interface ApiLogEntry {
  method: string
  url: string
  status?: number
  code?: number
  msg?: string
  ms?: number
  request?: unknown
  response?: unknown
}

export interface RendererErrorReport {
  message: string
  stack?: string
  source?: string
  line?: number
  col?: number
}

export type UpdateMode = 'zip' | 'dmg' | 'nsis'

export interface UpdateCheckResult {
  updateAvailable: boolean
  ready: boolean
  localVersion: string
  remoteVersion: string
  content: string[]
  mode: UpdateMode
  canAutoInstall: boolean
}

export type UpdateInstallResult =
  | { ok: true; mode: UpdateMode; quitting: true }
  | { ok: false; error: string; retryable?: boolean; fallbackAvailable?: boolean }

export interface UpdateReadyPayload {
  version: string
  localVersion: string
  content: string[]
  mode: UpdateMode
  canAutoInstall: boolean
}
export interface UpdateProgressPayload {
  percent: number
  transferred: number
  total: number
}
export interface UpdateErrorPayload {
  message: string
  retryable: boolean
}

/** What long jobs report; `phase` names the step. */
export interface PhaseProgress {
  percent: number
  label: string
  phase: string
}
export interface LogLine {
  level: 'info' | 'warn' | 'error'
  text: string
}
