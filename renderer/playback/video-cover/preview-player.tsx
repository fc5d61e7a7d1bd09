import { Pause, Play, Volume2, VolumeX } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { twoDigits } from '../../../common/numbers'
import { useI18n } from '../../i18n/locale'
import { RangeSlider } from '../../ui/kit/range-slider'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import './preview-player.css'

export function formatPlaybackTime(seconds: number): string {
  if (!Number.isFinite(seconds) || seconds < 0) return '0:00'
  return `${Math.floor(seconds / 60)}:${twoDigits(Math.floor(seconds % 60))}`
}

/** Refused autoplay is no failure: the player then waits for a click. */
const start = (video: HTMLVideoElement) => video.play().catch(() => {})

/** Starts from 0 each time it opens. */
export function InspirePreviewPlayer({ src, open }: { src: string; open: boolean }) {
  const { t } = useI18n()
  const video = useRef<HTMLVideoElement>(null)
  const playButton = useOpeningFocus<HTMLButtonElement>()
  const [playing, setPlaying] = useState(false)
  const [muted, setMuted] = useState(false)
  const [time, setTime] = useState(0)
  const [duration, setDuration] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new film starts afresh
  useEffect(() => {
    const element = video.current
    if (!element) return
    element.pause()
    element.currentTime = 0
    setTime(0)
    if (open) void start(element)
  }, [open, src])

  useEffect(() => {
    const leave = () => {
      if (video.current && document.fullscreenElement === video.current) void document.exitFullscreen()
    }
    document.addEventListener('fullscreenchange', leave)
    return () => document.removeEventListener('fullscreenchange', leave)
  }, [])

  const toggle = () => {
    if (!video.current) return
    if (video.current.paused) void start(video.current)
    else video.current.pause()
  }
  const seek = (seconds: number) => {
    if (video.current) video.current.currentTime = seconds
    setTime(seconds)
  }
  return (
    <div className="home-inspire-preview">
      <video
        ref={video}
        className="home-inspire-preview__video"
        src={src}
        muted={muted}
        playsInline
        disablePictureInPicture
        controlsList="nofullscreen"
        onClick={toggle}
        onTimeUpdate={(event) => setTime(event.currentTarget.currentTime)}
        onLoadedMetadata={({ currentTarget }) =>
          setDuration(Number.isFinite(currentTarget.duration) ? currentTarget.duration : 0)
        }
        onPlay={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onEnded={() => setPlaying(false)}
      />
      <div className="home-inspire-preview__bar">
        <button
          ref={playButton}
          type="button"
          aria-label={t(playing ? 'previewPanel.pause' : 'previewPanel.play')}
          onClick={toggle}
        >
          {playing ? <Pause className="i i-fill" /> : <Play className="i i-fill" />}
        </button>
        <span className="num">
          {formatPlaybackTime(time)} / {formatPlaybackTime(duration)}
        </span>
        <RangeSlider
          value={Math.min(time, duration)}
          max={duration}
          step={0.01}
          aria-label={t('inspireCover.progressAria')}
          onValueChange={seek}
        />
        <button
          type="button"
          aria-label={t(muted ? 'aiFilmPlayer.unmute' : 'aiFilmPlayer.mute')}
          onClick={() => setMuted(!muted)}
        >
          {muted ? <VolumeX className="i" /> : <Volume2 className="i" />}
        </button>
      </div>
    </div>
  )
}
