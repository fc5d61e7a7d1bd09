import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { QuestionDialog } from './question-dialog'

export interface MixConfirmDialogProps {
  open: boolean
  title?: ReactNode
  description?: ReactNode
  cancelLabel?: ReactNode
  confirmLabel?: ReactNode
  onCancel: () => void
  onConfirm: () => void
  testId?: string
}

/** Whoever opened it closes it again. */
export function MixConfirmDialog(props: MixConfirmDialogProps) {
  const { open, title, description, cancelLabel, confirmLabel, onCancel, onConfirm } = props
  const { testId = 'mix-confirm-dialog' } = props
  const { t } = useI18n()
  if (!open) return null
  return (
    <QuestionDialog
      title={title ?? t('mixEdit.confirm.title')}
      onCancel={onCancel}
      data-testid={testId}
      answers={
        <>
          <Button variant="secondary" data-testid={`${testId}-cancel`} onClick={onCancel}>
            {cancelLabel ?? t('common.cancel')}
          </Button>
          <Button data-testid={`${testId}-confirm`} onClick={onConfirm}>
            {confirmLabel ?? t('common.ok')}
          </Button>
        </>
      }
    >
      {description}
    </QuestionDialog>
  )
}
