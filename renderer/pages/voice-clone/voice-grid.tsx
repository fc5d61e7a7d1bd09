import type { UserVoice } from '../../../common/records/voice'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { EmptyState, ErrorState } from '../../ui/kit/states'
import type { UserVoiceList } from '../../voice/use-user-voices'
import { VoiceCard } from './voice-card'
import { VoiceCloneEmptyArt } from './voice-clone-empty-art'
import './voice-grid.css'

interface VoiceGridProps {
  list: UserVoiceList
  isSearch: boolean
  onOpen: (voice: UserVoice) => void
  onDelete: (voice: UserVoice) => void
  onClone: () => void
}

export function VoiceGrid({ list, isSearch, onOpen, onDelete, onClone }: VoiceGridProps) {
  const { t } = useI18n()
  const { voices, loading, error, reload } = list
  if (loading && !voices.length) return <LoadingVoices />
  if (error) return <ErrorState className="voice-grid__message" title={error} onRetry={reload} />
  if (!voices.length && isSearch)
    return <EmptyState className="voice-grid__message" title={t('batchPreview.voiceSearchEmpty')} />
  if (!voices.length)
    return (
      <div className="voice-grid__message voice-grid__empty">
        <VoiceCloneEmptyArt />
        <strong>{t('voiceClonePage.emptyTitle')}</strong>
        <p>{t('voiceClonePage.emptyDesc')}</p>
        <Button onClick={onClone}>{t('voiceClonePage.cloneButton')}</Button>
      </div>
    )
  return (
    <div className="voice-grid">
      {voices.map((voice) => (
        <VoiceCard key={voice.id} voice={voice} onOpen={() => onOpen(voice)} onDelete={() => onDelete(voice)} />
      ))}
    </div>
  )
}

const LoadingVoices = () => {
  const { t } = useI18n()
  return (
    <div className="voice-grid" role="status" aria-label={t('voiceClonePage.loading')}>
      {[0, 1, 2, 3].map((place) => (
        <div key={place} className="skel voice-grid__loading" />
      ))}
    </div>
  )
}
