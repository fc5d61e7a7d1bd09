/*
 * Shows the shot's stretch of the source video with a pager, a delete button, the script and a
 * filmstrip. The video is attached to the shared `films` with a start offset, so time there counts
 * from the beginning of the shot, while the filmstrip counts in the whole source video. A load
 * failure is read back from `films`, and a retry swaps the video element for a new one, which is
 * then attached in turn.
 */
import { type ReactNode, useCallback, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { usePlayable } from '../../../playback/controls/use-playable'
import type { FilmsInStep } from '../../../playback/in-step/films-in-step'
import { SpriteFilmstripTrack } from '../../../playback/stills/filmstrip'
import { Button } from '../../../ui/kit/button'
import { shotSeconds } from '../document/shot-texts'
import type { ShotComparePanelProps } from './compare-panel-props'
import { CompareStage } from './compare-stage'
import { Pager } from './pager'

interface SourceColumnProps extends ShotComparePanelProps {
  films: FilmsInStep
  /**
   * Width divided by height. The panel uses it only when it was given no aspect ratio for the
   * original.
   */
  onMeasured: (aspectRatio: number) => void
  /** The script as a time line. */
  children: ReactNode
}

const PAGER_IDS = {
  pager: 'easy-mix-compare-shot-pager',
  previous: 'easy-mix-compare-prev-shot',
  next: 'easy-mix-compare-next-shot',
  count: 'easy-mix-compare-shot-count',
}

export function SourceColumn({ films, onMeasured, children, ...props }: SourceColumnProps) {
  const { startMs, endMs, shotIndex, shotCount, splitConfirming = false, canDeleteShot = false } = props
  const { t } = useI18n()
  const length = shotSeconds(props)
  /** Each try gets an element of its own. */
  const [tries, setTries] = useState(0)
  // Keeps its identity while the shot's times stay the same; otherwise React would detach and
  // attach the video on each render. A shot that begins at 12000 ms starts at second 12 of the
  // source.
  const attach = useCallback(
    (video: HTMLVideoElement) => films.attach(video, { start: startMs / 1000, length }),
    [films, startMs, length],
  )
  // Seconds into the shot: with `startMs` at 12000, a time of 1.5 puts the filmstrip at 13500 ms,
  // and seeking there gives 1.5 back.
  const time = usePlayable(films, ({ time }) => time)
  const hasFailed = usePlayable(films, ({ hasFailed }) => hasFailed)
  // Wraps a handler of the pager so that playback stops before the shot changes. The arrow keys
  // don't come through here; for them the panel pauses once the new shot has arrived.
  const page = (turn: () => void) => () => {
    films.pause()
    turn()
  }
  return (
    <section className="easy-mix-compare__column">
      <header className="easy-mix-compare__head">
        <Pager
          previous={t('easyMixCompare.prevShot')}
          next={t('easyMixCompare.nextShot')}
          onPrevious={shotIndex > 0 && !splitConfirming ? page(props.onPrevShot) : undefined}
          onNext={shotIndex < shotCount - 1 && !splitConfirming ? page(props.onNextShot) : undefined}
          testIds={PAGER_IDS}
        >
          {t('easyMixCompare.sourceShot', { index: shotIndex + 1, total: shotCount })}
        </Pager>
        {!props.structureLocked && (
          <Button
            variant="ghost"
            size="sm"
            disabled={!canDeleteShot || splitConfirming}
            title={canDeleteShot ? undefined : t('easyMixCompare.keepOneShot')}
            data-testid="easy-mix-compare-delete-shot"
            onClick={props.onDeleteShot}
          >
            {t('easyMixCompare.deleteShot')}
          </Button>
        )}
      </header>
      <CompareStage {...{ films, length }} onShrink={() => !splitConfirming && props.onClose()}>
        {/* biome-ignore lint/a11y/useMediaCaption: the script stands below */}
        <video
          key={tries}
          ref={attach}
          src={props.originalUrl}
          playsInline
          preload="auto"
          onLoadedMetadata={({ currentTarget: { videoWidth, videoHeight } }) => {
            // Without a picture both sizes are 0, and the division would hand NaN to the layout.
            if (videoWidth && videoHeight) onMeasured(videoWidth / videoHeight)
          }}
          onError={() => films.pause()}
        />
        {hasFailed && (
          <div className="easy-mix-stage__error" role="alert" data-testid="easy-mix-compare-orig-error">
            {t('easyMixCompare.sourceLoadFailed')}
            <Button
              variant="secondary"
              size="sm"
              data-testid="easy-mix-compare-orig-retry"
              onClick={(event) => {
                // The button lies inside the clickable picture, so the click would otherwise
                // bubble up and run the stage's toggle too.
                event.stopPropagation()
                // A new key makes React discard the failed element and mount a fresh one, which
                // loads the source again.
                setTries(tries + 1)
              }}
            >
              {t('common.retry')}
            </Button>
          </div>
        )}
      </CompareStage>
      {children}
      <SpriteFilmstripTrack
        rangeStartMs={startMs}
        rangeEndMs={endMs}
        currentTimeMs={startMs + time * 1000}
        spriteUrl={props.spriteUrl}
        indexJson={props.indexJson}
        onSeekBegin={() => films.pause()}
        onSeekMs={(timeMs) => films.seek((timeMs - startMs) / 1000)}
      />
    </section>
  )
}
