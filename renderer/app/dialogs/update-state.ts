import type { UpdateMode, UpdateProgressPayload } from '../../../common/records/core'

export interface UpdateInfo {
  version: string
  /** Release notes, a line each. */
  content: string[]
  mode: UpdateMode
  /** Can be installed now. */
  ready: boolean
}

export interface UpdateState {
  update: UpdateInfo | null
  open: boolean
  busy: boolean
  error: string | null
  /** An install was accepted; the application is about to go. */
  quitting: boolean
  progress: UpdateProgressPayload | null
  retryAllowed: boolean
  /** Whether the disk image is offered in place of the archive. */
  fallbackOffered: boolean
  /** Put off by the user: its events no longer open the dialog. */
  dismissedVersion: string
}

const FRESH = {
  busy: false,
  error: null,
  quitting: false,
  progress: null,
  retryAllowed: true,
  fallbackOffered: false,
} satisfies Partial<UpdateState>

export const NO_UPDATE: UpdateState = { ...FRESH, update: null, open: false, dismissedVersion: '' }

/** An event that says nothing of `ready` tells of an update that is. */
export type FoundUpdate = Omit<UpdateInfo, 'ready'> & { ready?: boolean }

export type UpdateEvent =
  | { type: 'found'; found: FoundUpdate }
  | { type: 'progressed'; progress: UpdateProgressPayload }
  | { type: 'install-began' }
  | { type: 'install-accepted'; mode: UpdateMode }
  | { type: 'retry-began' }
  | { type: 'retry-found'; found: FoundUpdate }
  | { type: 'failed'; error: string; retryable?: boolean; fallbackAvailable?: boolean }
  | { type: 'postponed' }

const MODES: readonly unknown[] = ['dmg', 'zip', 'nsis'] satisfies UpdateMode[]
export const normalizeUpdateMode = (mode: unknown, isMac: boolean): UpdateMode => {
  if (MODES.includes(mode)) return mode as UpdateMode
  return isMac ? 'zip' : 'nsis'
}

export function reduceUpdate(state: UpdateState, event: UpdateEvent): UpdateState {
  const { update, dismissedVersion } = state
  const wanted = update !== null && update.version !== dismissedVersion
  switch (event.type) {
    case 'found':
      return showUpdate(state, event.found)
    case 'progressed':
      return { ...state, progress: event.progress, open: state.open || (wanted && !update.ready) }
    case 'install-began':
      return { ...state, error: null, busy: true, quitting: false, retryAllowed: true, fallbackOffered: false }
    case 'install-accepted':
      return { ...state, quitting: true, busy: event.mode !== 'dmg' }
    case 'retry-began':
      return { ...state, error: null, busy: true, retryAllowed: true }
    case 'retry-found':
      return showUpdate({ ...state, update: null, busy: false }, event.found)
    case 'failed':
      return {
        ...state,
        busy: false,
        error: event.error,
        retryAllowed: event.retryable !== false,
        fallbackOffered: event.fallbackAvailable ?? state.fallbackOffered,
        open: state.open || wanted,
      }
    case 'postponed':
      return { ...state, open: false, dismissedVersion: update?.version ?? dismissedVersion }
  }
}

function showUpdate(state: UpdateState, { ready, ...found }: FoundUpdate): UpdateState {
  const version = found.version.trim()
  if (!version || version === state.dismissedVersion) return state
  const known = state.update
  if (known?.version !== version)
    return { ...state, ...FRESH, open: true, update: { ...found, version, ready: ready ?? true } }
  const turnsReady = ready === true && !known.ready
  return {
    ...state,
    open: true,
    update: {
      version,
      mode: found.mode,
      content: found.content.length ? found.content : known.content,
      ready: known.ready || turnsReady,
    },
    ...(turnsReady && { error: null, retryAllowed: true, fallbackOffered: false }),
  }
}
