import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { AiImageConfirmDialog } from '../ai-image-confirm-dialog'
import { askImageGen } from '../ask-image-gen'
import type { ReplaceResultEntry } from './result-entries'

export interface DeleteResultDialogProps {
  entry: ReplaceResultEntry
  onClose: () => void
  onDeleted: () => void
}

/** The backend deletes whole tasks, so all pictures of the task go together. */
export function DeleteResultDialog({ entry: { task }, onClose, onDeleted }: DeleteResultDialogProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [busy, setBusy] = useState(false)
  const count = task.results?.length ?? 0
  const confirm = async () => {
    setBusy(true)
    const answer = await askImageGen((imageGen) => imageGen.deleteTask(task.id))
    setBusy(false)
    if (!answer.ok) return toast(answer.error, { tone: 'error' })
    toast(t('aiImage.toast.deleted'))
    onClose()
    onDeleted()
  }
  return (
    <AiImageConfirmDialog
      danger
      busy={busy}
      title={t('aiImage.deleteResultTitle')}
      description={count > 1 ? t('aiImage.deleteResultsText', { n: count }) : t('aiImage.deleteResultText')}
      confirmLabel={t('common.delete')}
      onCancel={onClose}
      onConfirm={() => void confirm()}
    />
  )
}
