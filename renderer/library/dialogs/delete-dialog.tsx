import { useI18n } from '../../i18n/locale'
import { ConfirmDialog, type ConfirmDialogProps } from './confirm-dialog'

export interface DeleteDialogProps extends Pick<ConfirmDialogProps, 'busy' | 'appearance' | 'onClose' | 'onConfirm'> {
  count: number
}

/** Asks before entries go to the recycle bin. */
export function DeleteDialog({ count, ...frame }: DeleteDialogProps) {
  const { t } = useI18n()
  return (
    <ConfirmDialog
      {...frame}
      danger
      title={t('mixCloud.dialog.delete.title')}
      confirmLabel={t('mixMaterials.deleteConfirm')}
    >
      {t('mixCloud.dialog.delete.body', { count })}
    </ConfirmDialog>
  )
}
