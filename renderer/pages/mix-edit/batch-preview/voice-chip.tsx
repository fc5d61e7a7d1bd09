import { Pause, Play } from 'lucide-react'
import type { TtsVoice } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'

interface VoiceChipProps {
  voice: TtsVoice
  isChosen: boolean
  isPlaying: boolean
  onToggle: () => void
  onListen: (previewUrl: string) => void
}

export function VoiceChip({ voice, isChosen, isPlaying, onToggle, onListen }: VoiceChipProps) {
  const { t, fromChinese } = useI18n()
  const { voiceId, voiceName, sceneName, previewUrl } = voice
  const Glyph = isPlaying ? Pause : Play
  return (
    <div
      className={classNames('batch-preview-chip', isChosen && 'is-selected')}
      data-testid="batch-preview-voice-chip-wrap"
      data-voice-id={voiceId}
    >
      <button
        type="button"
        aria-pressed={isChosen}
        className="batch-preview-chip__voice"
        title={voiceName}
        data-testid="batch-preview-voice-chip"
        data-voice-id={voiceId}
        data-selected={isChosen}
        onClick={onToggle}
      >
        <span className="cut">{voiceName}</span>
        <small className="cut">{fromChinese(sceneName ?? '')}</small>
      </button>
      <button
        type="button"
        className="ib"
        aria-label={t('batchPreview.previewVoiceAria', { name: voiceName })}
        data-instant-tip={t('batchPreview.previewVoice')}
        data-testid={`batch-preview-voice-play-${voiceId}`}
        disabled={!previewUrl}
        onClick={() => previewUrl && onListen(previewUrl)}
      >
        <Glyph className="i i-12 i-fill" />
      </button>
    </div>
  )
}
