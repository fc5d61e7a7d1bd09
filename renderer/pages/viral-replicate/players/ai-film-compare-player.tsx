import { Pause, Play, Volume2, VolumeX } from 'lucide-react'
import { type ReactNode, type RefObject, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { SeekBar } from '../../../playback/controls/seek-bar'
import { usePlayable } from '../../../playback/controls/use-playable'
import type { FilmsInStep } from '../../../playback/in-step/films-in-step'
import { IconButton } from '../../../ui/kit/button'
import './ai-film-compare-player.css'
import { PlayingTime } from './ai-film-player'
import { FilmFailure, FilmFrame } from './film-frame'
import { type FilmSoundProps, useFilmsInStep } from './use-films-in-step'
import { useRetriedUrl } from './use-retried-url'

const SOURCE_TEXTS = {
  name: 'aiFilmCompare.sourceVideo',
  mute: 'aiFilmCompare.muteSource',
  unmute: 'aiFilmCompare.unmuteSource',
} as const
const RESULT_TEXTS = {
  name: 'aiFilmCompare.resultVideo',
  mute: 'aiFilmCompare.muteResult',
  unmute: 'aiFilmCompare.unmuteResult',
} as const

export interface AiFilmComparePlayerProps extends FilmSoundProps {
  sourceUrl: string
  resultUrl: string
  resultPoster?: string
  /** Stands between the two films, and may stop or restart them. */
  toolbar: (films: FilmsInStep) => ReactNode
}

export function AiFilmComparePlayer({ tracks, replacesOwnSound, toolbar, ...props }: AiFilmComparePlayerProps) {
  const { t } = useI18n()
  const source = useRef<HTMLVideoElement>(null)
  const result = useRef<HTMLVideoElement>(null)
  const [sourceMuted, setSourceMuted] = useState(true)
  const [resultMuted, setResultMuted] = useState(false)
  const films = useFilmsInStep([source, result], { tracks, replacesOwnSound, muted: resultMuted })
  const playing = usePlayable(films, ({ isPlaying }) => isPlaying)
  return (
    <div className="film-compare">
      <ComparedFilm
        video={source}
        src={props.sourceUrl}
        texts={SOURCE_TEXTS}
        muted={sourceMuted}
        onMutedChange={setSourceMuted}
        {...{ films, playing }}
      />
      {toolbar(films)}
      <ComparedFilm
        video={result}
        src={props.resultUrl}
        poster={props.resultPoster}
        texts={RESULT_TEXTS}
        muted={resultMuted}
        onMutedChange={setResultMuted}
        {...{ films, playing }}
      />
      <footer className="film-compare__bar">
        <IconButton label={t(playing ? 'previewPanel.pause' : 'previewPanel.play')} onClick={() => films.toggle()}>
          {playing ? <Pause className="i i-fill" /> : <Play className="i i-fill" />}
        </IconButton>
        <PlayingTime playable={films} />
        <SeekBar playable={films} label={t('aiFilmCompare.syncSeekAria')} />
        {t('aiFilmCompare.syncHint')}
      </footer>
    </div>
  )
}

interface ComparedFilmProps {
  video: RefObject<HTMLVideoElement | null>
  src: string
  poster?: string
  texts: Record<'name' | 'mute' | 'unmute', I18nKey>
  films: FilmsInStep
  playing: boolean
  muted: boolean
  onMutedChange: (muted: boolean) => void
}

function ComparedFilm({ video, src, poster, texts, films, playing, muted, onMutedChange }: ComparedFilmProps) {
  const { t } = useI18n()
  const { url, hasFailed, retry, handlers } = useRetriedUrl(src, /^https?:/.test(src))
  return (
    <FilmFrame src={url} poster={poster} playing={playing}>
      <video
        ref={video}
        className="film-frame__film"
        src={url}
        poster={poster}
        muted={muted}
        playsInline
        onClick={() => films.toggle()}
        {...handlers}
      />
      <span className="tag tag--film film-compare__name">{t(texts.name)}</span>
      <IconButton
        label={t(muted ? texts.unmute : texts.mute)}
        className="film-compare__mute"
        onClick={() => onMutedChange(!muted)}
      >
        {muted ? <VolumeX className="i" /> : <Volume2 className="i" />}
      </IconButton>
      {hasFailed && <FilmFailure onRetry={retry} />}
      {!playing && !hasFailed && (
        <button
          type="button"
          className="film-frame__big"
          aria-label={t('previewPanel.play')}
          onClick={() => films.play()}
        >
          <Play className="i i-20 i-fill" />
        </button>
      )}
    </FilmFrame>
  )
}
