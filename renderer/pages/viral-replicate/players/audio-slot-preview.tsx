import { Pause, Play } from 'lucide-react'
import { type CSSProperties, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { registerAudioStopper, stopAllAuditions } from '../../../library/auditions'
import { MediaPlayable } from '../../../playback/controls/media-playable'
import { usePlayable } from '../../../playback/controls/use-playable'
import { useIsActivePage } from '../../../shell/active-page'
import './audio-slot-preview.css'

/** Lets the sound of a slot be heard. */
export function AudioSlotPreview({ src, name }: { src: string; name: string }) {
  const { t } = useI18n()
  const audio = useRef<HTMLAudioElement>(null)
  const [playable] = useState(() => new MediaPlayable())
  const playing = usePlayable(playable, ({ isPlaying }) => isPlaying)
  const percent = usePlayable(playable, ({ time, duration, isPlaying }) =>
    isPlaying || time < duration ? Math.round((time / duration || 0) * 100) : 0,
  )
  const isActive = useIsActivePage('home')
  useEffect(() => (audio.current ? playable.attach(audio.current) : undefined), [playable])
  useEffect(() => registerAudioStopper(() => playable.pause()), [playable])
  useEffect(() => {
    if (!isActive) playable.pause()
  }, [playable, isActive])

  const toggle = () => {
    const wasPlaying = playable.isPlaying
    stopAllAuditions()
    if (!wasPlaying) playable.play()
  }
  return (
    <div className="sound-preview">
      {/* biome-ignore lint/a11y/useMediaCaption: nobody has written down what is said */}
      <audio ref={audio} src={src} preload="metadata" />
      <button
        type="button"
        className="sound-preview__play"
        aria-label={t(playing ? 'aiFilm.preview.pauseAudio' : 'aiFilm.preview.playAudio')}
        onClick={toggle}
      >
        {playing ? <Pause className="i i-14 i-fill" /> : <Play className="i i-14 i-fill" />}
      </button>
      <b className="cut" title={name}>
        {name}
      </b>
      <span className="bar sound-preview__bar" style={{ '--v': `${percent}%` } as CSSProperties} />
    </div>
  )
}
