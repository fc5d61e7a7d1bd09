import type { FormEvent, ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { PageOverlayPortal } from '../../ui/kit/page-overlay'
import { DialogFrame } from './dialog-frame'

export interface AccountFormDialogProps {
  title: ReactNode
  subtitle?: ReactNode
  children?: ReactNode
  /** A change is under way. Who leaves meanwhile hears of its end in a toast; where something is lost, nobody can. */
  busy: boolean
  onClose: () => void
  onSubmit?: () => void
  submitLabel?: ReactNode
  danger?: boolean
  hideSubmit?: boolean
  closeOnBackdropClick?: boolean
}

export function AccountFormDialog({
  children,
  onSubmit,
  submitLabel,
  danger = false,
  hideSubmit = false,
  ...frame
}: AccountFormDialogProps) {
  const { t } = useI18n()
  const { busy } = frame
  const onClose = danger && busy ? undefined : frame.onClose
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (!busy) onSubmit?.()
  }
  return (
    <PageOverlayPortal>
      <DialogFrame {...frame} onClose={onClose} data-testid="team-settings-dialog">
        <form onSubmit={submit}>
          {children && <div className="account-dialog__body">{children}</div>}
          {!hideSubmit && (
            <div className="account-dialog__foot">
              <Button variant="secondary" disabled={!onClose} onClick={onClose}>
                {t('common.cancel')}
              </Button>
              {onSubmit && (
                <Button
                  type="submit"
                  variant={danger ? 'danger' : 'primary'}
                  busy={busy}
                  disabled={busy}
                  data-testid="team-dialog-submit"
                >
                  {busy ? t('phoneBind.submitting') : (submitLabel ?? t('common.save'))}
                </Button>
              )}
            </div>
          )}
        </form>
      </DialogFrame>
    </PageOverlayPortal>
  )
}
