import { useI18n } from '../../../i18n/locale'
import { Modal } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'
import { AiFilmComparePlayer, type AiFilmComparePlayerProps } from './ai-film-compare-player'
import { AudioSettingsRow, type AudioSettingsRowProps } from './audio-settings-row'

export interface AiFilmCompareModalProps extends Omit<AiFilmComparePlayerProps, 'toolbar'> {
  settings: AudioSettingsRowProps
  onClose: () => void
}

/** Source and result side by side; opens paused. */
export function AiFilmCompareModal({ settings, onClose, ...films }: AiFilmCompareModalProps) {
  const { t } = useI18n()
  useEscape(onClose)
  return (
    <Modal open title={t('aiFilmCompare.title')} width="1160px" onClose={onClose}>
      <AiFilmComparePlayer
        {...films}
        toolbar={(both) => (
          <AudioSettingsRow
            {...settings}
            onRangeDragStart={() => both.pause()}
            onRangeDragEnd={() => {
              both.seek(0)
              both.play()
            }}
          />
        )}
      />
    </Modal>
  )
}
