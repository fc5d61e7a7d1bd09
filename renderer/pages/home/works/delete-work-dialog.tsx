import { useI18n } from '../../../i18n/locale'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { WorkDialog } from './work-dialog'

interface DeleteWorkDialogProps {
  busy: boolean
  onClose: () => void
  onDelete: () => void
}

export function DeleteWorkDialog({ busy, onClose, onDelete }: DeleteWorkDialogProps) {
  const { t } = useI18n()
  return (
    <WorkDialog
      danger
      title={t('common.delete')}
      confirmLabel={t('remixWorks.confirmDelete')}
      busy={busy}
      cancelRef={useOpeningFocus<HTMLButtonElement>()}
      onClose={onClose}
      onConfirm={onDelete}
    >
      <p>{t('remixWorks.confirmDeleteBody')}</p>
      <p className="field__note">{t('remixWorks.deleteCascadeHint')}</p>
    </WorkDialog>
  )
}
