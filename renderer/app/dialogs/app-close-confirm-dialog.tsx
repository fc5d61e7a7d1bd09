import { TriangleAlert } from 'lucide-react'
import { useId } from 'react'
import { createPortal } from 'react-dom'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import './app-close-confirm-dialog.css'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import { type CloseState, useCloseRequest } from './use-close-request'

/** Asks before the window closes, over whatever page is on screen. */
export function AppCloseConfirmDialog() {
  const { state, stay, leave } = useCloseRequest()
  if (state === 'closed') return null
  return createPortal(<CloseQuestion state={state} onCancel={stay} onConfirm={leave} />, document.body)
}

interface CloseQuestionProps {
  state: Exclude<CloseState, 'closed'>
  onCancel: () => void
  onConfirm: () => void
}

function CloseQuestion({ state, onCancel, onConfirm }: CloseQuestionProps) {
  const { t } = useI18n()
  const saving = state === 'saving'
  const question = saving ? 'asking' : state
  const id = useId()
  const cancelButton = useOpeningFocus<HTMLButtonElement>()
  useEscape(onCancel)
  return (
    <div className="app-close-confirm">
      <div className="app-close-confirm__backdrop" aria-hidden="true" onClick={onCancel} />
      <div
        className="app-close-confirm__panel"
        role="alertdialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-text`}
        data-testid="app-close-confirm"
      >
        <span className="app-close-confirm__icon">
          <TriangleAlert className="i i-20" />
        </span>
        <div>
          <h2 id={`${id}-title`}>{t(`appClose.title.${question}`)}</h2>
          <p id={`${id}-text`}>{t(`appClose.text.${question}`)}</p>
        </div>
        <footer>
          <Button
            ref={cancelButton}
            variant="secondary"
            disabled={saving}
            data-testid="app-close-confirm-cancel"
            onClick={onCancel}
          >
            {t('common.cancel')}
          </Button>
          <Button
            variant="danger"
            busy={saving}
            disabled={saving}
            data-testid="app-close-confirm-ok"
            onClick={onConfirm}
          >
            {t(saving ? 'common.saving' : 'appClose.leave')}
          </Button>
        </footer>
      </div>
    </div>
  )
}
