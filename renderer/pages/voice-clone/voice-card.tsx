import { CircleX, Ellipsis } from 'lucide-react'
import type { UserVoice } from '../../../common/records/voice'
import { useI18n } from '../../i18n/locale'
import { formatDateTimeMinutes } from '../../library/material/format'
import { CoverPlayButton } from '../../playback/video-cover/cover-play-button'
import { IconButton } from '../../ui/kit/button'
import { DotsSpinner } from '../../ui/kit/dots-spinner'
import { isUserVoicePending, isUserVoiceReady, userVoiceStatusLabel } from '../../voice/user-voices'
import './voice-card.css'
import { VoiceCloneEmptyArt } from './voice-clone-empty-art'

interface VoiceCardProps {
  voice: UserVoice
  onOpen: () => void
  onDelete: () => void
}

export function VoiceCard({ voice, onOpen, onDelete }: VoiceCardProps) {
  const { t, fromChinese } = useI18n()
  const isPending = isUserVoicePending(voice)
  const canOpen = isUserVoiceReady(voice) && !isPending
  const label = canOpen && userVoiceStatusLabel(voice)
  const failReason = fromChinese(voice.failReason ?? '')
  return (
    <article className="voice-card">
      <button
        type="button"
        className="voice-card__main"
        aria-disabled={!canOpen || undefined}
        title={voice.name}
        onClick={canOpen ? onOpen : undefined}
      >
        <span className="voice-card__art">
          <VoiceCloneEmptyArt />
          {isPending && (
            <span className="voice-card__state">
              <DotsSpinner />
              {t('voiceClonePage.dubbing')}
            </span>
          )}
          {voice.status === 2 && (
            <span className="voice-card__state is-failed" title={failReason}>
              <CircleX className="i i-24" />
              {t('voiceClonePage.cloneFailed')}
              {failReason && <small>{failReason}</small>}
            </span>
          )}
          {label && <span className="tag tag--bad voice-card__tag">{fromChinese(label)}</span>}
        </span>
        <span className="voice-card__name cut">{voice.name}</span>
        <span className="voice-card__time num">{formatDateTimeMinutes(voice.updateTime)}</span>
      </button>
      {canOpen && <CoverPlayButton onPlay={onOpen} />}
      <IconButton label={t('voiceClonePage.delete')} className="voice-card__delete" onClick={onDelete}>
        <Ellipsis className="i" />
      </IconButton>
    </article>
  )
}
