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
  cancelLabel?: string
  danger?: boolean
  busy?: boolean
  appearance?: Appearance
  width?: string
  testId?: string
  onClose: () => void
  onConfirm: () => void
  confirmTestId?: string
}

/** The focus begins on the answer that loses nothing. A loss that is under way can't be stopped by closing the question. */
export function ConfirmDialog({
  children,
  confirmLabel,
  cancelLabel,
  danger,
  busy,
  onConfirm,
  confirmTestId,
  onClose,
  ...frame
}: ConfirmDialogProps) {
  const { t } = useI18n()
  const first = useOpeningFocus<HTMLButtonElement>()
  const isUnderWay = danger && busy
  useEscape(() => !isUnderWay && onClose())
  return (
    <Modal
      open
      width="400px"
      {...frame}
      closable={!isUnderWay}
      onClose={onClose}
      footer={
        <div className="ui-modal__actions">
          <Button ref={danger ? first : undefined} variant="secondary" disabled={isUnderWay} onClick={onClose}>
            {cancelLabel ?? t('common.cancel')}
          </Button>
          <Button
            ref={danger ? undefined : first}
            variant={danger ? 'danger' : 'primary'}
            busy={busy}
            disabled={busy}
            data-testid={confirmTestId}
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
