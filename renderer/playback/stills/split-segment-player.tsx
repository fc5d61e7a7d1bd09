/*
 * Shows one stretch of a video with a play button and, if wanted, a filmstrip and a footer with
 * times. One hook holds the playback state, and the picture, the strip and the footer button all
 * steer the same video element through it. A press on the strip stops playback and then seeks; the
 * hook's seconds go back to the strip as its playhead.
 */
import { useRef } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'
import { formatPlaybackTime } from '../video-cover/preview-player'
import { SpriteFilmstripTrack } from './filmstrip'
import { PlayToggle } from './play-toggle'
import { type SegmentPlaybackOptions, segmentSeconds, useSegmentPlayback } from './use-segment-playback'
import './split-segment-player.css'

export interface SplitSegmentPlayerProps extends Omit<SegmentPlaybackOptions, 'forcePaused'> {
  label: string
  spriteUrl?: string
  indexJson?: string
  showTrack?: boolean
  /**
   * Has no effect without the track, as the footer needs both.
   */
  showTransport?: boolean
  forcePaused?: boolean
  className?: string
}

/**
 * A stretch that ends before it starts reads 0.00.
 */
const formatSeconds = (milliseconds: number) => (Math.max(0, milliseconds) / 1000).toFixed(2)

/** Plays one stretch of a video. */
export function SplitSegmentPlayer({
  label,
  spriteUrl,
  indexJson,
  showTrack = true,
  showTransport = true,
  forcePaused = false,
  className,
  ...playback
}: SplitSegmentPlayerProps) {
  const { t } = useI18n()
  const { videoUrl, startMs, endMs } = playback
  const video = useRef<HTMLVideoElement>(null)
  // The play button has no click handler of its own: its clicks bubble up to the stage. A second
  // `toggle` on the button would undo the first.
  const { playing, seconds, toggle, stop, seek, handlers } = useSegmentPlayback(video, { ...playback, forcePaused })
  // The range that is really played, at least 0.05 s long. The header shows the plain difference,
  // so 20 ms reads 0.02s there.
  const range = segmentSeconds(playback)
  return (
    <section className={classNames('segment-player', className)} data-testid="split-segment-player">
      <header className="segment-player__head">
        <b className="cut" title={label}>
          {label}
        </b>
        <span className="num">{formatSeconds(endMs - startMs)}s</span>
      </header>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: the button inside does the same by keyboard */}
      <div className="segment-player__stage" onClick={toggle}>
        <video ref={video} src={videoUrl} playsInline preload="metadata" {...handlers} />
        <PlayToggle playing={playing} aria-label={t(playing ? 'previewPanel.pause' : 'previewPanel.play')} />
      </div>
      {showTrack && (
        <SpriteFilmstripTrack
          rangeStartMs={startMs}
          rangeEndMs={endMs}
          currentTimeMs={Math.round(seconds * 1000)}
          {...{ spriteUrl, indexJson }}
          onSeekBegin={stop}
          onSeekMs={seek}
        />
      )}
      {showTrack && showTransport && (
        <footer className="segment-player__foot num">
          <span>{formatPlaybackTime(seconds)}</span>
          <span>
            {t('segmentPlayer.range', { from: formatPlaybackTime(range.from), to: formatPlaybackTime(range.to) })}
          </span>
          <Button variant="ghost" size="sm" onClick={toggle}>
            {t(playing ? 'previewPanel.pause' : 'variantPlayer.playPreview')}
          </Button>
        </footer>
      )}
    </section>
  )
}
