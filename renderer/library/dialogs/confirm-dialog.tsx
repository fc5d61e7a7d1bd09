import type { ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { type Appearance, Modal } from '../../ui/kit/modal'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'

export interface ConfirmDialogProps {
  title: string
  children: ReactNode
  confirmLabel: string
  danger?: boolean
  busy: boolean
  appearance?: Appearance
  onClose: () => void
  onConfirm: () => void
}

/** The focus begins on the answer that loses nothing. */
export function ConfirmDialog({ children, confirmLabel, danger, busy, onConfirm, ...frame }: ConfirmDialogProps) {
  const { t } = useI18n()
  const first = useOpeningFocus<HTMLButtonElement>()
  useEscape(frame.onClose)
  return (
    <Modal
      open
      {...frame}
      width="400px"
      footer={
        <div className="ui-modal__actions">
          <Button ref={danger ? first : undefined} variant="secondary" onClick={frame.onClose}>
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
