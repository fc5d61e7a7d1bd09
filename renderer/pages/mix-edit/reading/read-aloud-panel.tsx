import { ListFilter, Search } from 'lucide-react'
import { type MouseEvent, useEffect, useState } from 'react'
import type { TtsVoice } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { getVoiceSpeed, resetVoiceSpeed, setVoiceSpeed } from '../../../model/tidy/voice-speed'
import { IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { ErrorState } from '../../../ui/kit/states'
import { SearchField } from '../../../ui/kit/text-fields'
import { useSamplePlayer } from '../../../voice/use-sample-player'
import {
  ALL_VOICE_SCENES,
  buildVoiceSceneTabs,
  filterVoices,
  voiceInScene,
  voiceMetaLabel,
} from '../../../voice/voice-scenes'
import './read-aloud-panel.css'
import type { ClonedReadVoice } from './reading-voices'
import { useReadVoiceCatalog } from './use-read-voice-catalog'
import { VoiceCard, voiceAvatarColor } from './voice-card'
import { speedLabel, VoiceSpeedPopover } from './voice-speed-popover'

export interface ReadAloudPanelProps {
  voiceId?: number
  onVoiceIdChange: (voiceId?: number) => void
  clonedVoices: readonly ClonedReadVoice[]
  selectedCloneId?: string
  onSelectClone: (clone?: ClonedReadVoice) => void
  defaultSceneFilter?: number | null
}

interface Card {
  key: string
  name: string
  meta: string
  color: string
  previewUrl?: string
  testKey: string
  testId: string
  select: () => void
}

/** The voices to read with: those of the user, then those of the catalogue. */
export function ReadAloudPanel(props: ReadAloudPanelProps) {
  const { voiceId, onVoiceIdChange, clonedVoices, selectedCloneId, onSelectClone } = props
  const { t, fromChinese } = useI18n()
  const { catalog, isLoading, error, retry } = useReadVoiceCatalog()
  const [chosenScene, setScene] = useState(props.defaultSceneFilter ?? ALL_VOICE_SCENES)
  const [query, setQuery] = useState('')
  const [isSearching, setSearching] = useState(false)
  const [speed, setSpeed] = useState(getVoiceSpeed)
  const [openKey, setOpenKey] = useState<string>()
  const audition = useSamplePlayer()
  const selectedKey = selectedCloneId ? `clone:${selectedCloneId}` : voiceId ? `voice:${voiceId}` : undefined

  // biome-ignore lint/correctness/useExhaustiveDependencies: each voice begins at its own speed
  useEffect(() => {
    setSpeed(resetVoiceSpeed())
    setOpenKey(undefined)
  }, [selectedKey])

  const hasScene = catalog.voices.some((voice) => voiceInScene(voice, chosenScene))
  const scene = hasScene ? chosenScene : ALL_VOICE_SCENES
  const cards = [
    ...clonedVoices.map(
      (clone): Card => ({
        key: `clone:${clone.id}`,
        name: clone.name,
        meta: t('ttsPanel.cloneMine'),
        color: 'var(--dravio-accent)',
        previewUrl: clone.previewUrl,
        testKey: `clone-${clone.id}`,
        testId: `mix-tts-clone-${clone.id}`,
        select: () => onSelectClone(clone),
      }),
    ),
    ...filterVoices(catalog.voices, { sceneCode: scene, query }).map(
      (voice: TtsVoice): Card => ({
        key: `voice:${voice.voiceId}`,
        name: voice.voiceName,
        meta: voiceMetaLabel(voice, scene),
        color: voiceAvatarColor(voice.voiceId),
        previewUrl: voice.previewUrl,
        testKey: String(voice.voiceId),
        testId: `mix-tts-voice-${voice.voiceId}`,
        select: () => onVoiceIdChange(voice.voiceId),
      }),
    ),
  ]

  const select = (card: Card) => {
    if (card.key === selectedKey) return
    card.select()
    audition.stop()
    audition.start({ key: card.key, url: card.previewUrl, speed: 1 })
  }
  const listen = (card: Card) => {
    const isNew = card.key !== selectedKey
    if (isNew) card.select()
    audition.toggle({ key: card.key, url: card.previewUrl, speed: isNew ? 1 : speed })
  }
  const changeSpeed = (card: Card, wanted: number) => {
    const stored = setVoiceSpeed(wanted)
    setSpeed(stored)
    audition.setSpeed(card.key, stored)
  }
  const leaveByClick = (event: MouseEvent) => {
    const target = event.target as Element
    if (!event.currentTarget.contains(target) || target.closest('[data-keeps-voice]')) return
    audition.stop()
    onVoiceIdChange(undefined)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: a click beside everything ends the choice
    <div className="read-aloud" data-testid="mix-tts-read-panel" onClick={leaveByClick}>
      <div className="read-aloud__bar" data-keeps-voice>
        <div className="read-aloud__scenes" role="tablist" aria-label={t('ttsPanel.sceneAria')}>
          {buildVoiceSceneTabs(catalog.scenes, catalog.voices).map(({ id, label }) => (
            <button
              key={label}
              type="button"
              role="tab"
              aria-selected={id === scene}
              className={classNames('read-aloud__scene', id === scene && 'is-active')}
              onClick={() => setScene(id)}
            >
              {fromChinese(label)}
            </button>
          ))}
        </div>
        <IconButton
          label={t('ttsPanel.searchAria')}
          pressed={isSearching}
          className={classNames(isSearching && 'is-active')}
          onClick={() => setSearching(!isSearching)}
        >
          <Search className="i" />
        </IconButton>
        <IconButton label={t('ttsPanel.sceneTip')} disabled>
          <ListFilter className="i" />
        </IconButton>
      </div>
      {isSearching && (
        <div className="read-aloud__search" data-keeps-voice>
          <SearchField
            className="w-full"
            aria-label={t('ttsPanel.searchAria')}
            placeholder={t('ttsPanel.searchPlaceholder')}
            data-testid="mix-tts-voice-search"
            autoFocus
            value={query}
            onChange={(event) => setQuery(event.target.value)}
          />
        </div>
      )}
      {error ? (
        <ErrorState message={error} onRetry={retry} />
      ) : isLoading || cards.length === 0 ? (
        <p className="read-aloud__message">{t(isLoading ? 'ttsPanel.loadingVoices' : 'ttsPanel.emptyVoices')}</p>
      ) : (
        <div className="read-aloud__voices scroll" data-keeps-voice>
          {cards.map((card) => {
            const ownSpeed = card.key === selectedKey || card.key === openKey ? speed : 1
            return (
              <VoiceCard
                key={card.key}
                name={card.name}
                meta={card.meta}
                color={card.color}
                isSelected={card.key === selectedKey}
                isPlaying={card.key === audition.playingKey}
                onSelect={() => select(card)}
                onListen={() => listen(card)}
                testId={card.testId}
                speed={
                  <VoiceSpeedPopover
                    open={card.key === openKey}
                    onOpenChange={(isOpen) => setOpenKey(isOpen ? card.key : undefined)}
                    value={ownSpeed}
                    onChange={(wanted) => changeSpeed(card, wanted)}
                    voiceName={card.name}
                    testKey={card.testKey}
                    trigger={
                      <button
                        type="button"
                        className="read-voice__speed num"
                        aria-label={t('ttsPanel.speedAria', { name: card.name })}
                        data-testid={`mix-tts-speed-${card.testKey}`}
                      >
                        {speedLabel(ownSpeed)}
                      </button>
                    }
                  />
                }
              />
            )
          })}
        </div>
      )}
    </div>
  )
}
