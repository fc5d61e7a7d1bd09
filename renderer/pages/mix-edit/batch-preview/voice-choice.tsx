import { X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { failureText } from '../../../../common/errors'
import type { TtsVoice } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { IconButton } from '../../../ui/kit/button'
import { SearchField } from '../../../ui/kit/text-fields'
import { useAudition } from '../../../voice/use-audition'
import { matchingVoices } from './batch-preview-choice'
import { VoiceChip } from './voice-chip'

interface VoiceChoiceProps {
  isShown: boolean
  chosen: readonly number[]
  onChange: (voiceIds: readonly number[]) => void
  speed: number
  loadVoices: () => Promise<TtsVoice[]>
}

interface Catalog {
  voices: readonly TtsVoice[]
  isLoading: boolean
  error?: string
}

function useVoiceCatalog(loadVoices: () => Promise<TtsVoice[]>): Catalog {
  const { t } = useI18n()
  const [catalog, setCatalog] = useState<Catalog>({ voices: [], isLoading: true })
  useEffect(() => {
    let isLeft = false
    const show = (next: Catalog) => !isLeft && setCatalog(next)
    show({ voices: [], isLoading: true })
    loadVoices().then(
      (voices) => show({ voices, isLoading: false }),
      (failure) => {
        const error = failureText(failure) || t('batchPreview.voicesError')
        show({ voices: [], isLoading: false, error })
      },
    )
    return () => {
      isLeft = true
    }
  }, [loadVoices, t])
  return catalog
}

/** Loads the voices while it is still folded, so that they are there when it opens. */
export function VoiceChoice({ isShown, chosen, onChange, speed, loadVoices }: VoiceChoiceProps) {
  const { t } = useI18n()
  const { voices, isLoading, error } = useVoiceCatalog(loadVoices)
  const [query, setQuery] = useState('')
  const audition = useAudition(speed)
  if (!isShown) return null

  const shown = matchingVoices(voices, query)
  const isAllChosen = shown.length > 0 && shown.every(({ voiceId }) => chosen.includes(voiceId))
  const toggleAll = () => {
    const ids = shown.map(({ voiceId }) => voiceId)
    if (isAllChosen) onChange(chosen.filter((id) => !ids.includes(id)))
    else onChange([...new Set([...chosen, ...ids])])
  }
  const toggle = (id: number) =>
    onChange(chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id])
  const message = () => {
    if (isLoading) return t('batchPreview.voicesLoading')
    if (error) return t('batchPreview.voicesErrorInline', { message: error })
    return t(voices.length === 0 ? 'batchPreview.voicesEmpty' : 'batchPreview.voiceSearchEmpty')
  }

  return (
    <section className="batch-preview__voices" data-testid="batch-preview-voice-list">
      <header>
        {t('batchPreview.selectedCount', { count: chosen.length })}
        <button type="button" className="link" data-testid="batch-preview-voice-toggle-all" onClick={toggleAll}>
          {t(isAllChosen ? 'batchPreview.clear' : 'batchPreview.selectAll')}
        </button>
      </header>
      <div className="batch-preview__search" data-testid="batch-preview-voice-search-bar">
        <SearchField
          className="w-full"
          placeholder={t('batchPreview.voiceSearchPlaceholder')}
          aria-label={t('batchPreview.voiceSearchPlaceholder')}
          data-testid="batch-preview-voice-search"
          value={query}
          onChange={(event) => setQuery(event.target.value)}
          end={
            query && (
              <IconButton
                label={t('common.clearSearch')}
                data-testid="batch-preview-voice-search-clear"
                onClick={() => setQuery('')}
              >
                <X className="i i-12" />
              </IconButton>
            )
          }
        />
      </div>
      {shown.length === 0 ? (
        <p className="batch-preview__message" data-testid={`batch-preview-voice-${error ? 'error' : 'empty'}`}>
          {message()}
        </p>
      ) : (
        <div className="batch-preview__chips scroll">
          {shown.map((voice) => (
            <VoiceChip
              key={voice.voiceId}
              voice={voice}
              isChosen={chosen.includes(voice.voiceId)}
              isPlaying={audition.playingId === voice.voiceId}
              onToggle={() => toggle(voice.voiceId)}
              onListen={(url) => audition.toggle(voice.voiceId, url)}
            />
          ))}
        </div>
      )}
    </section>
  )
}
