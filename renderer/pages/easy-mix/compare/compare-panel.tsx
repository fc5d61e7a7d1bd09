import { type CSSProperties, useCallback, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useHiddenPage } from '../../../playback/controls/use-hidden-page'
import { usePlayable } from '../../../playback/controls/use-playable'
import { FilmsInStep } from '../../../playback/in-step/films-in-step'
import { isActivePage } from '../../../shell/active-page'
import { classNames } from '../../../ui/kit/class-names'
import { useEscape } from '../../../ui/kit/use-escape'
import { useLatest } from '../../../ui/use-latest'
import { type EasyMixLocalVideo, isPlayableLocalVideo } from '../document/records'
import './compare-panel.css'
import type { ShotComparePanelProps } from './compare-panel-props'
import { MaterialColumn } from './material-column'
import { ShotRail } from './shot-rail'
import { SourceColumn } from './source-column'
import { SplitHalves } from './split-halves'
import { useSplitMode } from './use-split-mode'

/** One shot at work: its stretch of the source video beside the material chosen for it, and where to cut it. */
export function ShotComparePanel(props: ShotComparePanelProps) {
  const { startMs, endMs, localVideos, splitConfirming = false, structureLocked = false } = props
  const { t } = useI18n()
  const panel = useRef<HTMLDivElement>(null)
  /** The material plays beside the shot's stretch of the source video. Time 0 is the start of the shot. */
  const [films] = useState(() => new FilmsInStep())
  const time = usePlayable(films, ({ time }) => time)
  useHiddenPage(panel, () => films.pause())
  const [selectedId, selectMaterial] = useSelectedMaterial(localVideos, props.initialLocalId)
  const playable = localVideos.filter(isPlayableLocalVideo)
  const shown = playable.find(({ id }) => id === selectedId) ?? playable[0]
  const [measuredAspect, setMeasuredAspect] = useState(0)
  /** The half that plays in split view, with the time it told last. */
  const [playedHalf, setHalf] = useState<{ side: 'left' | 'right'; timeMs: number }>()

  const split = useSplitMode({
    shot: props,
    confirming: splitConfirming,
    onCut: (timeMs) => {
      films.pause()
      setHalf(undefined)
      films.seek((timeMs - startMs) / 1000)
    },
  })
  useSplitChrome(props, split)
  useComparePaging(props)

  const { reset } = split
  // biome-ignore lint/correctness/useExhaustiveDependencies: another shot, or the same one with other times, begins anew
  useEffect(() => {
    films.pause()
    reset()
    setHalf(undefined)
    films.seek(0)
  }, [startMs, endMs, props.shotIndex, films, reset])

  // One that still plays when the split view is left can't tell its end any more.
  const half = split.plan && playedHalf
  const timeMs = half?.timeMs ?? startMs + time * 1000
  const aspect = props.originalAspectRatio || measuredAspect || 9 / 16
  const rail = <ShotRail {...{ split, timeMs, structureLocked, splitConfirming }} half={half?.side} texts={props} />
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/useSemanticElements: only keeps clicks from the table
    <div
      ref={panel}
      role="group"
      aria-label={t('easyMixCompare.videoPreviewAria', { label: props.shotLabel })}
      className={classNames(
        'easy-mix-compare easy-mix-compare--inline',
        split.plan && 'easy-mix-compare--split',
        split.changing && 'easy-mix-compare--changing',
      )}
      style={{ '--easy-mix-compare-aspect': aspect } as CSSProperties}
      data-testid="easy-mix-compare-inline"
      onClick={(event) => event.stopPropagation()}
    >
      {split.plan ? (
        <SplitHalves
          videoUrl={props.originalUrl}
          {...{ startMs, endMs }}
          splitTimeMs={split.plan.splitTimeMs}
          spriteUrl={props.spriteUrl}
          indexJson={props.indexJson}
          half={half?.side}
          onHalfChange={(side) => {
            if (side) films.pause()
            setHalf((known) => (side ? { side, timeMs: known?.timeMs ?? startMs } : undefined))
          }}
          onTime={(side, timeMs) => {
            setHalf({ side, timeMs })
            films.seek((timeMs - startMs) / 1000)
          }}
        >
          {rail}
        </SplitHalves>
      ) : (
        <div className="easy-mix-compare__pair" data-testid="easy-mix-compare-pair">
          <SourceColumn {...props} films={films} onMeasured={setMeasuredAspect}>
            {rail}
          </SourceColumn>
          {!props.hideMixMaterials && (
            <MaterialColumn {...props} {...{ films, shown, selectedId }} onSelect={selectMaterial} />
          )}
        </div>
      )}
    </div>
  )
}

/** Stays with a material while the shot has it. */
function useSelectedMaterial(videos: readonly EasyMixLocalVideo[], initialId: string | undefined) {
  const [wishedId, setWishedId] = useState(initialId)
  const has = (id: string | undefined) => videos.some((video) => video.id === id)
  const usual = videos.find(isPlayableLocalVideo) ?? videos[0]
  const selectedId = [wishedId, initialId].find(has) ?? usual?.id
  return [selectedId, setWishedId] as const
}

/** Leaving, restoring and confirming stand in the head of the table. */
function useSplitChrome(props: ShotComparePanelProps, split: ReturnType<typeof useSplitMode>): void {
  const { splitConfirming: confirming = false } = props
  const latest = useLatest({ ...props, ...split })
  const { isCutting, cut } = split
  const canConfirm = split.plan !== undefined
  useEffect(() => {
    latest.current.onSplitChromeChange(
      isCutting
        ? {
            confirming,
            canConfirm,
            onRestore: () => latest.current.leave(),
            onConfirm: () => latest.current.onSplitConfirm(cut),
          }
        : null,
    )
  }, [isCutting, confirming, canConfirm, cut, latest])
  useEffect(() => () => latest.current.onSplitChromeChange(null), [latest])
}

/** Where arrow keys have a meaning of their own: in fields, and in dialogs above the panel. */
const OTHER_KEYS = 'input, textarea, select, [contenteditable]:not([contenteditable="false"]), .ui-modal *'

/** Arrow keys page through the shots and Escape closes, while the page is on screen and nobody types. */
function useComparePaging(props: ShotComparePanelProps): void {
  const latest = useLatest(props)
  const mayAct = useCallback(() => {
    const { pageKey, splitConfirming } = latest.current
    return !splitConfirming && isActivePage(pageKey) && !document.activeElement?.matches(OTHER_KEYS)
  }, [latest])
  useEscape(() => {
    if (mayAct()) props.onClose()
  })
  useEffect(() => {
    const listen = (event: KeyboardEvent) => {
      const { shotIndex, shotCount, onPrevShot, onNextShot } = latest.current
      if (event.defaultPrevented || !mayAct()) return
      if (event.key === 'ArrowLeft' && shotIndex > 0) onPrevShot()
      else if (event.key === 'ArrowRight' && shotIndex < shotCount - 1) onNextShot()
      else return
      event.preventDefault()
    }
    // On the document: the platform has prevented some keys before they reach listeners of the window.
    document.addEventListener('keydown', listen)
    return () => document.removeEventListener('keydown', listen)
  }, [latest, mayAct])
}
