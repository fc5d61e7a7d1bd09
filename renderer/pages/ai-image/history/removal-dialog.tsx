import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { AiImageConfirmDialog } from '../ai-image-confirm-dialog'
import { askImageGen } from '../ask-image-gen'

export type Removal = { kind: 'tasks'; taskIds: readonly number[] } | { kind: 'all'; genType: number }

/** Answers why it failed. */
async function remove(removal: Removal): Promise<string> {
  if (removal.kind === 'all') {
    const answer = await askImageGen((imageGen) => imageGen.clearTasks(removal.genType))
    return answer.ok ? '' : answer.error
  }
  for (const id of removal.taskIds) {
    const answer = await askImageGen((imageGen) => imageGen.deleteTask(id))
    if (!answer.ok) return answer.error
  }
  return ''
}

export interface RemovalDialogProps {
  removal: Removal
  onClose: () => void
  /** Also after a removal that stopped half-way. */
  onRemoved: () => void
}

export function RemovalDialog({ removal, onClose, onRemoved }: RemovalDialogProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [busy, setBusy] = useState(false)
  const isAll = removal.kind === 'all'
  const confirm = async () => {
    setBusy(true)
    const error = await remove(removal)
    if (error) toast(error, { tone: 'error' })
    else toast(t(isAll ? 'aiImage.toast.cleared' : 'aiImage.toast.deleted'))
    onRemoved()
    onClose()
  }
  return (
    <AiImageConfirmDialog
      danger
      busy={busy}
      title={t(isAll ? 'aiImage.history.clearTitle' : 'aiImage.history.deleteTitle')}
      description={t(isAll ? 'aiImage.history.clearText' : 'aiImage.history.deleteText')}
      confirmLabel={t(isAll ? 'aiImage.clear' : 'common.delete')}
      onCancel={onClose}
      onConfirm={() => void confirm()}
    />
  )
}
