import { Maximize, Pause, Play, Volume2, VolumeX } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { useI18n } from '../../../i18n/locale'
import { formatDuration } from '../../../library/material/format'
import type { Playable } from '../../../playback/controls/playable'
import { SeekBar } from '../../../playback/controls/seek-bar'
import { useFullscreen } from '../../../playback/controls/use-fullscreen'
import { usePlayable } from '../../../playback/controls/use-playable'
import { useIsActivePage } from '../../../shell/active-page'
import { IconButton } from '../../../ui/kit/button'
import './ai-film-player.css'
import { FilmFailure, FilmFrame } from './film-frame'
import { type FilmSoundProps, useFilmsInStep } from './use-films-in-step'
import { useRetriedUrl } from './use-retried-url'

export interface FilmMeta {
  width: number
  height: number
  duration: number
}

export interface AiFilmPlayerProps extends FilmSoundProps {
  src: string
  poster?: string
  playing: boolean
  onPlayingChange: (playing: boolean) => void
  muted: boolean
  onMutedChange: (muted: boolean) => void
  topRight?: ReactNode
  /** Without it the player goes full screen. */
  onExpand?: () => void
  onMeta?: (meta: FilmMeta) => void
  retryOnError?: boolean
  /** Stops while another page is shown than this one. */
  activityPageKey: string
  className?: string
  testId?: string
}

export function AiFilmPlayer(props: AiFilmPlayerProps) {
  const { src, playing, onPlayingChange, muted, tracks, replacesOwnSound } = props
  const frame = useRef<HTMLDivElement>(null)
  const video = useRef<HTMLVideoElement>(null)
  const { url, hasFailed, retry, handlers } = useRetriedUrl(src, props.retryOnError ?? false)
  const isActive = useIsActivePage(props.activityPageKey)
  const { t } = useI18n()
  const film = useFilmsInStep([video], { tracks, replacesOwnSound, muted, onEnd: () => onPlayingChange(false) })

  // biome-ignore lint/correctness/useExhaustiveDependencies: another address has to be started again
  useEffect(() => {
    if (playing && isActive) film.play()
    else film.pause()
  }, [film, playing, isActive, url])
  useEffect(() => {
    if (playing && !isActive) onPlayingChange(false)
  }, [playing, isActive, onPlayingChange])

  const toggle = () => onPlayingChange(!playing)
  return (
    <div ref={frame} className={props.className}>
      <FilmFrame src={url} poster={props.poster} playing={playing} className="film-player" data-testid={props.testId}>
        <video
          ref={video}
          className="film-frame__film"
          src={url}
          poster={props.poster}
          muted={muted}
          playsInline
          onClick={toggle}
          onLoadedMetadata={({ currentTarget: { videoWidth: width, videoHeight: height, duration } }) =>
            props.onMeta?.({ width, height, duration })
          }
          {...handlers}
        />
        {hasFailed ? (
          <FilmFailure onRetry={retry} />
        ) : (
          <button
            type="button"
            className="film-frame__big"
            aria-label={t(playing ? 'previewPanel.pause' : 'previewPanel.play')}
            onClick={toggle}
          >
            {playing ? <Pause className="i i-20 i-fill" /> : <Play className="i i-20 i-fill" />}
          </button>
        )}
        {props.topRight}
        <PlayerBar {...props} playable={film} frame={frame} onToggle={toggle} />
      </FilmFrame>
    </div>
  )
}

interface PlayerBarProps extends Pick<AiFilmPlayerProps, 'playing' | 'muted' | 'onMutedChange' | 'onExpand'> {
  playable: Playable
  frame: { current: HTMLDivElement | null }
  onToggle: () => void
}

function PlayerBar({ playable, frame, playing, muted, onMutedChange, onExpand, onToggle }: PlayerBarProps) {
  const { t } = useI18n()
  const { toggleFullscreen } = useFullscreen(frame)
  return (
    <div className="film-player__bar">
      <IconButton label={t(playing ? 'previewPanel.pause' : 'previewPanel.play')} onClick={onToggle}>
        {playing ? <Pause className="i i-fill" /> : <Play className="i i-fill" />}
      </IconButton>
      <SeekBar playable={playable} label={t('previewPanel.seekAria')} />
      <PlayingTime playable={playable} />
      <IconButton label={t(muted ? 'aiFilmPlayer.unmute' : 'aiFilmPlayer.mute')} onClick={() => onMutedChange(!muted)}>
        {muted ? <VolumeX className="i" /> : <Volume2 className="i" />}
      </IconButton>
      <IconButton
        label={t(onExpand ? 'aiFilmPlayer.expand' : 'previewPanel.fullscreen')}
        onClick={onExpand ?? toggleFullscreen}
      >
        <Maximize className="i" />
      </IconButton>
    </div>
  )
}

export const PlayingTime = ({ playable }: { playable: Playable }) => (
  <span className="num">
    {usePlayable(playable, ({ time, duration }) => `${formatDuration(time)} / ${formatDuration(duration)}`)}
  </span>
)
