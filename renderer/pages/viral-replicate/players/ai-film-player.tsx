import { Maximize, Pause, Play, Volume2, VolumeX } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { formatDuration } from '../../../library/material/format'
import { MediaPlayable } from '../../../playback/controls/media-playable'
import { SeekBar } from '../../../playback/controls/seek-bar'
import { useFullscreen } from '../../../playback/controls/use-fullscreen'
import { usePlayable } from '../../../playback/controls/use-playable'
import { useIsActivePage } from '../../../shell/active-page'
import { IconButton } from '../../../ui/kit/button'
import './ai-film-player.css'
import { FilmFailure, FilmFrame } from './film-frame'
import type { AudioTrack } from './result-tracks'
import { useFilmSounds } from './use-film-sounds'
import { useRetriedUrl } from './use-retried-url'

const NO_TRACKS: readonly AudioTrack[] = []

export interface FilmMeta {
  width: number
  height: number
  duration: number
}

export interface AiFilmPlayerProps {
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
  tracks?: readonly AudioTrack[]
  /** The tracks are heard in place of the film's own sound. */
  replacesOwnSound?: boolean
  retryOnError?: boolean
  /** Stops while another page is shown than this one. */
  activityPageKey: string
  className?: string
  testId?: string
}

export function AiFilmPlayer(props: AiFilmPlayerProps) {
  const { src, playing, onPlayingChange, muted, tracks = NO_TRACKS, replacesOwnSound = false } = props
  const frame = useRef<HTMLDivElement>(null)
  const video = useRef<HTMLVideoElement>(null)
  const [playable] = useState(() => new MediaPlayable())
  const { url, hasFailed, retry, handlers } = useRetriedUrl(src, props.retryOnError ?? false)
  const isActive = useIsActivePage(props.activityPageKey)
  const { t } = useI18n()

  useEffect(() => (video.current ? playable.attach(video.current) : undefined), [playable])
  // biome-ignore lint/correctness/useExhaustiveDependencies: another address has to be started again
  useEffect(() => {
    if (playing && isActive) playable.play()
    else playable.pause()
  }, [playable, playing, isActive, url])
  useEffect(() => {
    if (playing && !isActive) onPlayingChange(false)
  }, [playing, isActive, onPlayingChange])
  useFilmSounds(video, { playable, tracks, muted, replacesOwn: replacesOwnSound })

  const toggle = () => onPlayingChange(!playing)
  const stopped = () => playing && onPlayingChange(false)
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
          onPause={stopped}
          onEnded={stopped}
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
        <PlayerBar {...props} playable={playable} frame={frame} onToggle={toggle} />
      </FilmFrame>
    </div>
  )
}

interface PlayerBarProps extends Pick<AiFilmPlayerProps, 'playing' | 'muted' | 'onMutedChange' | 'onExpand'> {
  playable: MediaPlayable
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

const PlayingTime = ({ playable }: { playable: MediaPlayable }) => (
  <span className="num">
    {usePlayable(playable, ({ time, duration }) => `${formatDuration(time)} / ${formatDuration(duration)}`)}
  </span>
)
