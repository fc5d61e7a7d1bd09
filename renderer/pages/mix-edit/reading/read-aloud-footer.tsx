import { useI18n } from '../../../i18n/locale'
import { stopAllAuditions } from '../../../library/auditions'
import { Button } from '../../../ui/kit/button'
import { Checkbox } from '../../../ui/kit/choices'
import type { ReadMode } from '../session/selection'

export interface ReadAloudFooterProps {
  mode: ReadMode
  /** What would be read of the selected clip. */
  sourceText: string
  batchLineCount: number
  voiceId?: number
  selectedCloneId?: string
  followTextUpdate: boolean
  onFollowTextUpdateChange: (follows: boolean) => void
  onStartRead: () => void
  reading: boolean
  showClone: boolean
  onCloneVoice: () => void
}

export function ReadAloudFooter(props: ReadAloudFooterProps) {
  const { mode, sourceText, batchLineCount, voiceId, selectedCloneId, reading } = props
  const { t } = useI18n()
  const hasText = mode === 'batch' ? batchLineCount > 0 : sourceText.trim() !== ''
  const hasVoice = !!voiceId || !!selectedCloneId
  const start = () => {
    stopAllAuditions()
    props.onStartRead()
  }
  return (
    <div className="read-aloud-footer">
      <Checkbox
        checked={props.followTextUpdate}
        disabled={mode === 'batch'}
        onCheckedChange={props.onFollowTextUpdateChange}
      >
        {t('ttsPanel.followText')}
      </Checkbox>
      {props.showClone && (
        <Button
          variant="secondary"
          size="sm"
          data-instant-tip={t('ttsPanel.cloneTitle')}
          data-instant-tip-side="top"
          data-testid="mix-tts-clone-btn"
          onClick={props.onCloneVoice}
        >
          {t('ttsPanel.cloneVoice')}
        </Button>
      )}
      <Button
        size="sm"
        busy={reading}
        disabled={!hasText || !hasVoice || reading}
        title={!hasVoice ? t('mixEdit.toast.pickVoiceFirst') : undefined}
        data-testid="mix-tts-start-btn"
        onClick={start}
      >
        {t(reading ? 'ttsPanel.reading' : 'ttsPanel.startReading')}
      </Button>
    </div>
  )
}
