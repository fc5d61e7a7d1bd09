import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'

interface ConfirmDialogProps {
  title: string
  children: ReactNode
  confirmLabel: string
  danger?: boolean
  busy: boolean
  onClose: () => void
  onConfirm: () => void
}

/** The focus begins on the answer that loses nothing. */
export function ConfirmDialog({ title, children, confirmLabel, danger, busy, onClose, onConfirm }: ConfirmDialogProps) {
  const { t } = useI18n()
  const first = useOpeningFocus<HTMLButtonElement>()
  return (
    <Modal
      open
      title={title}
      width="400px"
      onClose={onClose}
      footer={
        <div className="ui-modal__actions">
          <Button ref={danger ? first : undefined} variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button
            ref={danger ? undefined : first}
            variant={danger ? 'danger' : 'primary'}
            busy={busy}
            disabled={busy}
            onClick={onConfirm}
          >
            {confirmLabel}
          </Button>
        </div>
      }
    >
      {children}
    </Modal>
  )
}
