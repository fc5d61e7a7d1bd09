import { type ReactNode, type RefObject, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { SpriteFilmstripTrack } from '../../../playback/stills/filmstrip'
import { Button } from '../../../ui/kit/button'
import { shotSeconds } from '../document/shot-texts'
import type { ShotComparePanelProps } from './compare-panel-props'
import { CompareStage } from './compare-stage'
import { Pager } from './pager'
import type { PairedPlayback } from './use-paired-playback'

interface SourceColumnProps extends ShotComparePanelProps {
  source: RefObject<HTMLVideoElement | null>
  playback: PairedPlayback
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

export function SourceColumn({ source, playback, onMeasured, children, ...props }: SourceColumnProps) {
  const { startMs, endMs, shotIndex, shotCount, splitConfirming = false, canDeleteShot = false } = props
  const { t } = useI18n()
  /** Each try gets an element of its own. */
  const [tries, setTries] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  const page = (turn: () => void) => () => {
    playback.stop()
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
      <CompareStage
        playing={playback.playing}
        length={shotSeconds(props)}
        onToggle={playback.toggle}
        onShrink={() => !splitConfirming && props.onClose()}
      >
        {/* biome-ignore lint/a11y/useMediaCaption: the script stands below */}
        <video
          key={tries}
          ref={source}
          src={props.originalUrl}
          playsInline
          preload="auto"
          onLoadedMetadata={({ currentTarget }) => {
            setHasFailed(false)
            playback.sourceReady()
            const { videoWidth, videoHeight } = currentTarget
            if (videoWidth && videoHeight) onMeasured(videoWidth / videoHeight)
          }}
          onPlay={({ currentTarget }) => playback.startedAlone(currentTarget)}
          onPause={({ currentTarget }) => playback.pausedAlone(currentTarget)}
          onError={() => {
            playback.stop()
            setHasFailed(true)
          }}
        />
        {hasFailed && (
          <div className="easy-mix-stage__error" role="alert" data-testid="easy-mix-compare-orig-error">
            {t('easyMixCompare.sourceLoadFailed')}
            <Button
              variant="secondary"
              size="sm"
              data-testid="easy-mix-compare-orig-retry"
              onClick={(event) => {
                event.stopPropagation()
                setHasFailed(false)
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
        currentTimeMs={startMs + playback.position * 1000}
        spriteUrl={props.spriteUrl}
        indexJson={props.indexJson}
        onSeekBegin={playback.beginScrub}
        onSeekMs={(timeMs) => playback.setPosition((timeMs - startMs) / 1000)}
        onSeekEnd={playback.endScrub}
      />
    </section>
  )
}
