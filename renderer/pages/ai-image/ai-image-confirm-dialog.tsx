import { TriangleAlert } from 'lucide-react'
import { useId } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'
import { PageOverlayPortal } from '../../ui/kit/page-overlay'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import './ai-image-confirm-dialog.css'

export interface AiImageConfirmDialogProps {
  title: string
  description: string
  confirmLabel: string
  danger?: boolean
  busy?: boolean
  onCancel: () => void
  onConfirm: () => void
}

/** One question before something is lost. The focus begins on the answer that loses nothing. */
export function AiImageConfirmDialog(props: AiImageConfirmDialogProps) {
  return (
    <PageOverlayPortal>
      <OpenDialog {...props} />
    </PageOverlayPortal>
  )
}

function OpenDialog({
  title,
  description,
  confirmLabel,
  danger = false,
  busy = false,
  onCancel,
  onConfirm,
}: AiImageConfirmDialogProps) {
  const { t } = useI18n()
  const id = useId()
  const cancelButton = useOpeningFocus<HTMLButtonElement>()
  const cancel = () => {
    if (!busy) onCancel()
  }
  useEscape(cancel)
  return (
    <div className="ui-modal ai-confirm" data-testid="ai-image-confirm-dialog">
      <div className="ui-modal__backdrop" aria-hidden="true" onClick={cancel} />
      <div
        className="ui-modal__panel ai-confirm__panel"
        role="alertdialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-text`}
      >
        <span className={classNames('ai-confirm__sign', danger && 'is-danger')}>
          <TriangleAlert className="i i-18" />
        </span>
        <h2 id={`${id}-title`}>{title}</h2>
        <p id={`${id}-text`}>{description}</p>
        <div className="ui-modal__actions">
          <Button ref={cancelButton} variant="secondary" size="sm" disabled={busy} onClick={cancel}>
            {t('common.cancel')}
          </Button>
          <Button variant={danger ? 'danger' : 'primary'} size="sm" busy={busy} disabled={busy} onClick={onConfirm}>
            {busy ? t('aiImage.processing') : confirmLabel}
          </Button>
        </div>
      </div>
    </div>
  )
}
