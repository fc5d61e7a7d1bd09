import { clamp } from '../../../common/numbers'
import type { I18nKey } from '../../i18n/translate'
import type { UpdateInfo, UpdateState } from './update-state'

const QUITTING = { dmg: 'appUpdate.quitting', zip: 'appUpdate.zipQuitting', nsis: 'appUpdate.installing' } as const
const BUSY = { dmg: 'appUpdate.downloading', zip: 'appUpdate.zipBusy', nsis: 'appUpdate.installing' } as const
const START = { dmg: 'appUpdate.downloadAndOpen', zip: 'appUpdate.updateNow', nsis: 'appUpdate.updateNow' } as const

/** Only Windows fetches its package before the user agrees. */
const downloads = ({ mode, ready }: UpdateInfo) => mode === 'nsis' && !ready

export function progressPercent({ progress }: UpdateState): number | undefined {
  return progress && progress.total > 0 ? clamp(Math.round(progress.percent), 0, 100) : undefined
}

export const showsProgress = (update: UpdateInfo, { busy, quitting }: UpdateState): boolean =>
  downloads(update) || (busy && (update.mode !== 'nsis' || !quitting))

export function progressTitle(update: UpdateInfo, { quitting }: UpdateState): I18nKey {
  if (quitting) return QUITTING[update.mode]
  return downloads(update) ? 'appUpdate.backgroundDownloading' : BUSY[update.mode]
}

export function installLabel(update: UpdateInfo, { quitting, busy }: UpdateState): I18nKey {
  if (quitting) return QUITTING[update.mode]
  if (busy) return BUSY[update.mode]
  return downloads(update) ? 'appUpdate.backgroundDownloading' : START[update.mode]
}

export const canInstall = (update: UpdateInfo, { quitting, busy }: UpdateState): boolean =>
  !busy && !quitting && !downloads(update)

export function installHint({ mode, ready }: UpdateInfo, { quitting }: UpdateState): I18nKey {
  if (mode === 'dmg') return quitting ? 'appUpdate.dmgOpened' : 'appUpdate.dmgHint'
  if (mode === 'zip') return 'appUpdate.zipHint'
  return ready ? 'appUpdate.readyHint' : 'appUpdate.backgroundDownloadHint'
}
