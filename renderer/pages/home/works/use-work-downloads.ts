/*
 * Downloads one exported film through the cloud bridge and reports the outcome as a toast.
 * Failures can arrive in three ways: a thrown error, an answer that is not ok, or an item with an
 * error inside an ok answer.
 */
import type { DownloadResult } from '../../../../common/records/cloud'
import type { RemixExport } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { failureText } from '../failure-text'

/** Saves a film of a work where the user says, and tells how it went. */
export function useWorkDownloads() {
  const { t } = useI18n()
  const { toast } = useToast()

  // A missing item counts as a failure, hence the checks before `in`, which would throw on
  // undefined.
  const tell = (result: DownloadResult | undefined) => {
    if (result && 'filePath' in result) toast(t('remixWorks.downloadStarted'))
    else if (result && 'cancelled' in result) toast(t('remixWorks.downloadCancelled'))
    else toast(result?.error || t('remixWorks.downloadFailed'), { tone: 'error' })
  }
  return async ({ cloudFileId, resultFile }: RemixExport): Promise<void> => {
    // A cloud id of 0 gives way to the id of the file; with neither, 0 is refused below.
    const id = cloudFileId || resultFile?.id || 0
    if (id <= 0) return toast(t('remixWorks.cannotDownload'))
    try {
      const answer = await window.cloud.download({ ids: [id] })
      if (answer.ok) tell(answer.data.items[0])
      else toast(answer.error || t('remixWorks.downloadFailed'), { tone: 'error' })
    } catch (failure) {
      toast(failureText(failure, t('remixWorks.downloadFailed')), { tone: 'error' })
    }
  }
}
