import { useCallback, useMemo, useRef, useState } from 'react'
import type { TtsVoiceCatalog } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { UserVoicePickerDialog } from '../../../voice/picker-dialog'
import {
  ALL_VOICE_SCENES,
  buildVoiceSceneTabs,
  filterVoices,
  PREFERRED_VOICE_SCENE,
  voiceInScene,
  voiceMetaLabel,
} from '../../../voice/voice-scenes'
import type { EasyMixSelection } from '../document/records'
import './audio-section.css'
import { AudioRow } from './audio-row'
import type { AudioStepState } from './audio-step-state'
import { SceneTabs } from './scene-tabs'
import { SearchBox } from './search-box'
import { type Pick, SelectedPicksBar } from './selected-picks-bar'
import { EasyMixStepSection } from './step-section'
import { useLocated } from './use-located'

const CLONE_PREFIX = 'clone:'
/** Of the audition: numbers alone would meet those of the music. */
const keyOf = (row: string): string => (row.startsWith(CLONE_PREFIX) ? row : `voice:${row}`)

interface VoiceSectionProps extends AudioStepState {
  catalogue: TtsVoiceCatalog
  choices: EasyMixSelection
}

export function VoiceSection({
  catalogue,
  choices,
  player,
  highlight,
  setHighlight,
  changes,
  importing,
  askRemove,
}: VoiceSectionProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { voices, scenes } = catalogue
  const { clonedVoices, selectedVoiceIds, selectedCloneVoiceIds } = choices
  const list = useRef<HTMLUListElement>(null)
  const [query, setQuery] = useState('')
  const [chosenScene, setScene] = useState<number | null | undefined>()
  const [isPicking, setIsPicking] = useState(false)

  const hasPreferred = voices.some((voice) => voiceInScene(voice, PREFERRED_VOICE_SCENE))
  const scene = chosenScene === undefined ? (hasPreferred ? PREFERRED_VOICE_SCENE : ALL_VOICE_SCENES) : chosenScene
  const shown = useMemo(() => filterVoices(voices, { sceneCode: scene, query }), [voices, scene, query])
  const rows = useMemo(() => [clonedVoices, shown], [clonedVoices, shown])
  const { located, locate } = useLocated(list, 'data-voice-id', rows)
  const tabs = useMemo(
    () => buildVoiceSceneTabs(scenes, voices, { preferredSceneCode: PREFERRED_VOICE_SCENE }),
    [scenes, voices],
  )

  const picks = useMemo<Pick[]>(() => {
    const names = new Map(voices.map(({ voiceId, voiceName }) => [voiceId, voiceName]))
    const clones = new Map(clonedVoices.map(({ id, name }) => [id, name]))
    return [
      ...selectedVoiceIds.flatMap((id) => (names.has(id) ? { id: String(id), name: names.get(id) ?? '' } : [])),
      ...selectedCloneVoiceIds.flatMap((id) =>
        clones.has(id) ? { id: CLONE_PREFIX + id, name: clones.get(id) ?? '' } : [],
      ),
    ]
  }, [voices, clonedVoices, selectedVoiceIds, selectedCloneVoiceIds])

  const sampleOf = (key: string) =>
    key.startsWith(CLONE_PREFIX)
      ? clonedVoices.find(({ id }) => CLONE_PREFIX + id === key)?.previewUrl
      : voices.find(({ voiceId }) => String(voiceId) === key)?.previewUrl
  const latest = useLatest({ sampleOf, player, changes })
  const play = useCallback(
    (row: string) => {
      const { player, sampleOf } = latest.current
      const key = keyOf(row)
      const url = sampleOf(row) ?? ''
      setHighlight(player.playingKey === key ? undefined : { kind: 'voice', id: row })
      player.playAudition({ key, url, kind: 'voice' })
    },
    [latest, setHighlight],
  )
  const choose = useCallback(
    (row: string, isChosen: boolean) => {
      const { player, changes } = latest.current
      if (!isChosen) player.stopAudition(keyOf(row))
      if (row.startsWith(CLONE_PREFIX)) changes.chooseClone(row.slice(CLONE_PREFIX.length), isChosen)
      else changes.chooseVoice(Number(row), isChosen)
    },
    [latest],
  )
  const locatePick = (id: string) => {
    const isClone = id.startsWith(CLONE_PREFIX)
    if (isClone && !clonedVoices.some((voice) => CLONE_PREFIX + voice.id === id))
      return toast(t('easyMix.toast.cloneNotFound'))
    if (!isClone && !voices.some(({ voiceId }) => String(voiceId) === id))
      return toast(t('easyMix.toast.voiceNotFound'))
    if (!isClone) {
      setQuery('')
      setScene(ALL_VOICE_SCENES)
    }
    setHighlight({ kind: 'voice', id })
    locate(id)
  }

  const state = (row: string) => ({
    id: row,
    kind: 'voice' as const,
    playing: player.playingKey === keyOf(row),
    isSelected: highlight?.kind === 'voice' && highlight.id === row,
    isLocated: located === row,
    onPlay: play,
    onChoose: choose,
  })
  return (
    <EasyMixStepSection
      title={t('easyMix.audio.voiceTitle')}
      data-testid="easy-mix-step-voice"
      actions={
        <>
          <SelectedPicksBar
            items={picks}
            locatedId={located}
            onLocate={locatePick}
            onRemove={({ id, name }) =>
              askRemove({
                kind: 'voice',
                name: name || t('easyMix.audio.voiceFallback'),
                remove: () => choose(id, false),
              })
            }
            testIdPrefix="easy-mix-voice"
          />
          <Button
            variant="secondary"
            size="sm"
            disabled={importing}
            data-testid="easy-mix-voice-clone"
            onClick={() => setIsPicking(true)}
          >
            {t('easyMix.audio.clone')}
          </Button>
        </>
      }
    >
      <div className="easy-mix-audio-section__filter">
        <SearchBox
          placeholder={t('easyMix.audio.searchVoice')}
          value={query}
          onChange={setQuery}
          onClear={() => setQuery('')}
          testId="easy-mix-voice-search"
        />
        <SceneTabs
          label={t('easyMix.audio.voiceScenes')}
          tabs={tabs.map((tab) => ({ ...tab, testId: `easy-mix-voice-scene-${tab.id ?? 'all'}` }))}
          active={scene}
          onChange={setScene}
        />
      </div>
      <ul ref={list} className="easy-mix-audio-section__list scroll">
        {clonedVoices.map(({ id, name, previewUrl }) => (
          <AudioRow
            key={id}
            {...state(CLONE_PREFIX + id)}
            title={name}
            meta={t('easyMix.audio.cloneRow')}
            hasSample={previewUrl !== ''}
            isChosen={selectedCloneVoiceIds.includes(id)}
            previewTestId={`easy-mix-voice-clone-preview-${id}`}
            addTestId={`easy-mix-voice-clone-add-${id}`}
          />
        ))}
        {shown.map((voice) => (
          <AudioRow
            key={voice.voiceId}
            {...state(String(voice.voiceId))}
            title={voice.voiceName}
            meta={voiceMetaLabel(voice, scene)}
            hasSample={Boolean(voice.previewUrl)}
            isChosen={selectedVoiceIds.includes(voice.voiceId)}
            previewTestId={`easy-mix-voice-preview-${voice.voiceId}`}
            addTestId={`easy-mix-voice-add-${voice.voiceId}`}
          />
        ))}
        {!clonedVoices.length && !shown.length && (
          <li className="easy-mix-audio-section__none">
            {t(voices.length ? 'easyMix.audio.noMatchingVoice' : 'easyMix.audio.emptyVoices')}
          </li>
        )}
      </ul>
      <UserVoicePickerDialog
        open={isPicking}
        onClose={() => setIsPicking(false)}
        onPick={({ id, name, previewAudioUrl }) => {
          const entryId = `user:${id}`
          changes.addClone({ id: entryId, name, userVoiceId: id, ossKey: '', previewUrl: previewAudioUrl ?? '' })
          setHighlight({ kind: 'voice', id: CLONE_PREFIX + entryId })
          toast(t('easyMix.toast.cloneAdded', { name }))
        }}
      />
    </EasyMixStepSection>
  )
}
