import { clamp } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { useEasedProgress } from '../../../ui/progress/use-eased-progress'
import './tts-reading-modal.css'

interface TtsReadingModalProps {
  open: boolean
  done: number
  total: number
  onCancel: () => void
}

/** Nothing else can be done while a reading runs. */
export const TtsReadingModal = ({ open, ...modal }: TtsReadingModalProps) => (open ? <OpenModal {...modal} /> : null)

function OpenModal({ done, total, onCancel }: Omit<TtsReadingModalProps, 'open'>) {
  const { t } = useI18n()
  const simulated = useEasedProgress({ active: true })
  const cancel = useOpeningFocus<HTMLButtonElement>()
  const isReported = total > 0
  const percent = isReported ? clamp(Math.round((done / total) * 100), 0, 99) : simulated
  return (
    <PageOverlayPortal>
      <div className="ui-modal ui-modal--dark is-raised" data-testid="mix-tts-reading-modal">
        <div className="ui-modal__backdrop" aria-hidden="true" />
        <div className="tts-reading" role="alertdialog" aria-modal="true" aria-label={t('reading.busy')}>
          <DotsSpinner />
          <span>{t('reading.busy')}</span>
          <span
            className="tts-reading__percent num"
            data-testid="mix-tts-reading-percent"
            data-source={isReported ? 'reported' : 'simulated'}
            data-done={done}
            data-total={total}
          >
            {percent}%
          </span>
          <Button ref={cancel} variant="secondary" size="sm" onClick={onCancel}>
            {t('common.cancel')}
          </Button>
        </div>
      </div>
    </PageOverlayPortal>
  )
}
