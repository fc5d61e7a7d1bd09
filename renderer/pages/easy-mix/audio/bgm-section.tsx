import { Upload } from 'lucide-react'
import { useCallback, useMemo, useRef } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { ErrorState } from '../../../ui/kit/states'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import type { EasyMixBgm, EasyMixSelection } from '../document/records'
import './audio-section.css'
import { AudioRow } from './audio-row'
import type { AudioStepState } from './audio-step-state'
import { BGM_ALL_TAG } from './bgm-tags'
import { SceneTabs } from './scene-tabs'
import { SearchBox } from './search-box'
import { SelectedPicksBar } from './selected-picks-bar'
import { EasyMixStepSection } from './step-section'
import { useBgmLibrary } from './use-bgm-library'
import { useLocated } from './use-located'

interface BgmSectionProps extends AudioStepState {
  choices: EasyMixSelection
  /** From 0 to 1, as the variants will have it. */
  volume: number
  onImport: () => void
}

export function BgmSection({
  choices,
  player,
  highlight,
  setHighlight,
  changes,
  importing,
  askRemove,
  volume,
  onImport,
}: BgmSectionProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { selectedBgmIds, selectedBgmById } = choices
  const { text, tag, tags, tracks, loading, hasFailed, setFilter, search } = useBgmLibrary()
  const list = useRef<HTMLUListElement>(null)
  const { located, locate } = useLocated(list, 'data-bgm-id', tracks)
  const chosen = useMemo(
    () => selectedBgmIds.flatMap((id) => selectedBgmById[id] ?? []),
    [selectedBgmIds, selectedBgmById],
  )
  /** Chosen ones that the current search does not show. */
  const pinned = useMemo(() => chosen.filter(({ id }) => !tracks.some((track) => track.id === id)), [chosen, tracks])

  const find = (id: string): EasyMixBgm | undefined => tracks.find((track) => track.id === id) ?? selectedBgmById[id]
  const latest = useLatest({ find, player, changes, volume })
  const play = useCallback(
    (id: string) => {
      const { player, find, volume } = latest.current
      const key = `bgm:${id}`
      setHighlight(player.playingKey === key ? undefined : { kind: 'bgm', id })
      player.playAudition({ key, url: find(id)?.url ?? '', kind: 'bgm', volume })
    },
    [latest, setHighlight],
  )
  const choose = useCallback(
    (id: string, isChosen: boolean) => {
      const { player, changes, find } = latest.current
      const bgm = find(id)
      if (isChosen && bgm) changes.addBgm(bgm)
      if (isChosen) return
      player.stopAudition(`bgm:${id}`)
      changes.removeBgm(id)
    },
    [latest],
  )
  const locatePick = (id: string) => {
    if (!find(id)) return toast(t('easyMix.toast.bgmNotFound'))
    if (!tracks.some((track) => track.id === id)) void search({ text: '', tag: BGM_ALL_TAG })
    setHighlight({ kind: 'bgm', id })
    locate(id)
  }

  const row = (bgm: EasyMixBgm, isPinned: boolean) => {
    const { id, name, coverUrl, durationSeconds, url } = bgm
    const length = durationSeconds > 0 ? `${Math.round(durationSeconds)}s` : ''
    return (
      <AudioRow
        key={id}
        id={id}
        kind="bgm"
        title={name}
        meta={isPinned ? [t('easyMix.audio.localImport'), length].filter(Boolean).join(' · ') : length}
        coverUrl={coverUrl}
        hasSample={url !== ''}
        playing={player.playingKey === `bgm:${id}`}
        isSelected={highlight?.kind === 'bgm' && highlight.id === id}
        isLocated={located === id}
        isChosen={selectedBgmIds.includes(id)}
        onPlay={play}
        onChoose={choose}
        previewTestId={`easy-mix-bgm-preview-${id}`}
        addTestId={`easy-mix-bgm-add-${id}`}
      />
    )
  }
  const isFiltered = text.trim() !== '' || tag !== BGM_ALL_TAG
  return (
    <EasyMixStepSection
      title="BGM"
      data-testid="easy-mix-step-bgm"
      actions={
        <>
          <SelectedPicksBar
            items={chosen}
            locatedId={located}
            onLocate={locatePick}
            onRemove={({ id, name }) =>
              askRemove({ kind: 'bgm', name: name || 'BGM', remove: () => choose(id, false) })
            }
            testIdPrefix="easy-mix-bgm"
          />
          <Button
            variant="secondary"
            size="sm"
            disabled={importing}
            data-testid="easy-mix-bgm-import"
            onClick={onImport}
          >
            <Upload className="i i-14" />
            {t('easyMix.audio.importBgm')}
          </Button>
        </>
      }
    >
      <div className="easy-mix-audio-section__filter">
        <SearchBox
          placeholder={t('easyMix.audio.searchSong')}
          label={t('easyMix.audio.searchBgm')}
          value={text}
          onChange={(next) => setFilter({ text: next, tag })}
          onClear={() => void search({ text: '', tag })}
          onEnter={() => void search({ text, tag })}
          testId="easy-mix-bgm-search"
        />
        <SceneTabs
          label={t('easyMix.audio.bgmScenes')}
          tabs={tags.map((label) => ({ id: label, label, testId: `easy-mix-bgm-scene-${label}` }))}
          active={tag}
          onChange={(next) => setFilter({ text, tag: next })}
        />
      </div>
      <ul ref={list} className="easy-mix-audio-section__list scroll">
        {pinned.map((bgm) => row(bgm, true))}
        {tracks.map((bgm) => row(bgm, false))}
        {loading && (
          <li className="easy-mix-audio-section__none" role="status">
            {t('common.loading')}
          </li>
        )}
        {!loading && hasFailed && (
          <li className="easy-mix-audio-section__none">
            <ErrorState onRetry={(quietly) => void search({ text, tag }, quietly)} />
          </li>
        )}
        {!loading && !hasFailed && !tracks.length && !pinned.length && (
          <li className="easy-mix-audio-section__none">
            {t(isFiltered ? 'easyMix.audio.noMatchingTrack' : 'easyMix.audio.emptyTracks')}
          </li>
        )}
      </ul>
    </EasyMixStepSection>
  )
}
