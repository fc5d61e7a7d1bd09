/*
 * Draws a side panel with one large button between two small lines of text, and leaves the action
 * to its parent.
 */
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import './enter-cell.css'

interface EnterCellProps {
  disabled: boolean
  /**
   * Changes only the lower line of text. The button stays usable while saving unless disabled is
   * set as well.
   */
  saving: boolean
  onEnter: () => void
}

/** Beside all rows of the script page: the way on to the timeline. */
export function EnterCell({ disabled, saving, onEnter }: EnterCellProps) {
  const { t } = useI18n()
  return (
    <aside className="easy-mix-enter" data-testid="easy-mix-enter-cell">
      <div className="easy-mix-enter__view">
        <small>{t('easyMix.enter.kicker')}</small>
        <Button
          size="lg"
          disabled={disabled}
          title={t(disabled ? 'easyMix.enter.wait' : 'easyMix.enter.hint')}
          aria-label={t('easyMix.enter.aria')}
          data-testid="easy-mix-go-track-edit"
          onClick={onEnter}
        >
          {t('easyMix.enter.label')}
        </Button>
        <small>{t(saving ? 'easyMix.enter.saving' : 'easyMix.enter.polish')}</small>
      </div>
    </aside>
  )
}
