/*
 * Tells the user that an export has ended and opens its folder on confirmation. The list of
 * failures appears only if there are any, under a line with the counts of exported and failed
 * films. Each entry pairs the variant's display name with a shortened reason. Cancelling, closing
 * and Escape all lead to `onClose` without opening the folder.
 */
import { useI18n } from '../../../i18n/locale'
import { shortenFailureReason } from '../../../playback/export-failure'
import { useGuardedAction } from '../../../ui/kit/guarded-action'
import { Modal, ModalFooter } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'
import { useToast } from '../../../ui/toast/toast'
import type { BatchExportResult } from '../../../workbench/export/batch-export'
import { type VariantNames, variantDisplayName } from '../names/variant-names'
import './export-finished-dialog.css'

interface ExportFinishedDialogProps {
  result: BatchExportResult
  names: VariantNames
  onClose: () => void
}

/** Offers the folder of the films, and says which ones are missing there. */
export function ExportFinishedDialog({ result, names, onClose }: ExportFinishedDialogProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  useEscape(onClose)
  const { tryRunGuarded } = useGuardedAction()
  const { exported, failed, failures, directory } = result
  // Runs through the guarded action, as opening the folder is asynchronous and the button stays on
  // screen meanwhile.
  const open = () =>
    tryRunGuarded(async () => {
      const answer = await window.timeline.openPath({ path: directory })
      // Closes only when the folder has opened. Otherwise the dialog stays, with its list of
      // failures, and a toast gives the reason or a general text.
      if (answer.ok) onClose()
      else toast(answer.error || t('mixPreview.toast.openFolderFailed'))
    })
  return (
    <Modal
      open
      width="400px"
      title={t('mixPreview.openFolder.title')}
      onClose={onClose}
      footer={<ModalFooter confirmLabel={t('common.ok')} onCancel={onClose} onConfirm={open} />}
    >
      <p>{t('mixPreview.openFolder.body')}</p>
      {failures.length > 0 && (
        <div className="export-failures">
          <p>{t('exportFailure.head', { exported, failed })}</p>
          <ul className="scroll">
            {failures.map(({ index, error }) => (
              <li key={index}>
                <b>{variantDisplayName(names, index)}</b>
                {shortenFailureReason(error)}
              </li>
            ))}
          </ul>
        </div>
      )}
    </Modal>
  )
}
