import type { DownloadResult } from '../../../common/records/cloud'
import { translate } from '../../i18n/translate'
import type { ToastContextValue } from '../../ui/toast/toast'

const isCancelled = (result: DownloadResult): boolean => 'cancelled' in result && result.cancelled
const errorOf = (result: DownloadResult): string => ('error' in result ? result.error : '')

/** Each file had its own dialog, and so its own end. */
export function tellDownloaded(results: readonly DownloadResult[], { toast, toastError }: ToastContextValue): void {
  const count = results.filter((result) => 'filePath' in result).length
  const errors = results.map(errorOf).filter(Boolean)
  const [reason] = errors
  if (count && reason)
    toast(translate('mixCloud.toast.savedSomeFiles', { count, failed: errors.length, reason }), { tone: 'warning' })
  else if (count) toast(translate('mixCloud.toast.savedFiles', { count }), { tone: 'success' })
  else if (results.every(isCancelled)) toast(translate('mixCloud.toast.downloadCancelled'))
  else toastError(reason ?? translate('mixCloud.toast.downloadFailed'))
}
