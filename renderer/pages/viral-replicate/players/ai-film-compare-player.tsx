import { Pause, Play, Volume2, VolumeX } from 'lucide-react'
import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { formatDuration } from '../../../library/material/format'
import { SeekBar } from '../../../playback/controls/seek-bar'
import { usePlayable } from '../../../playback/controls/use-playable'
import { IconButton } from '../../../ui/kit/button'
import './ai-film-compare-player.css'
import { FilmFailure, FilmFrame } from './film-frame'
import type { FilmPair } from './film-pair'
import type { AudioTrack } from './result-tracks'
import { useFilmSounds } from './use-film-sounds'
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

export interface AiFilmComparePlayerProps {
  pair: FilmPair
  sourceUrl: string
  resultUrl: string
  resultPoster?: string
  resultTracks: readonly AudioTrack[]
  replacesOwnSound: boolean
  /** Stands between the two films. */
  resultToolbar?: ReactNode
}

export function AiFilmComparePlayer({ pair, resultToolbar, resultTracks, ...props }: AiFilmComparePlayerProps) {
  const { t } = useI18n()
  const source = useRef<HTMLVideoElement>(null)
  const result = useRef<HTMLVideoElement>(null)
  const [sourceMuted, setSourceMuted] = useState(true)
  const [resultMuted, setResultMuted] = useState(false)
  const playing = usePlayable(pair, ({ isPlaying }) => isPlaying)

  useEffect(() => {
    if (source.current && result.current) return pair.attach(source.current, result.current)
  }, [pair])
  useFilmSounds(result, {
    playable: pair,
    tracks: resultTracks,
    muted: resultMuted,
    replacesOwn: props.replacesOwnSound,
  })
  return (
    <div className="film-compare">
      <ComparedFilm
        video={source}
        src={props.sourceUrl}
        texts={SOURCE_TEXTS}
        muted={sourceMuted}
        onMutedChange={setSourceMuted}
        {...{ pair, playing }}
      />
      {resultToolbar}
      <ComparedFilm
        video={result}
        src={props.resultUrl}
        poster={props.resultPoster}
        texts={RESULT_TEXTS}
        muted={resultMuted}
        onMutedChange={setResultMuted}
        {...{ pair, playing }}
      />
      <footer className="film-compare__bar">
        <IconButton label={t(playing ? 'previewPanel.pause' : 'previewPanel.play')} onClick={() => pair.toggle()}>
          {playing ? <Pause className="i i-fill" /> : <Play className="i i-fill" />}
        </IconButton>
        <CommonTime pair={pair} />
        <SeekBar playable={pair} label={t('aiFilmCompare.syncSeekAria')} />
        {t('aiFilmCompare.syncHint')}
      </footer>
    </div>
  )
}

const CommonTime = ({ pair }: { pair: FilmPair }) => (
  <span className="num">
    {usePlayable(pair, ({ time, duration }) => `${formatDuration(time)} / ${formatDuration(duration)}`)}
  </span>
)

interface ComparedFilmProps {
  video: RefObject<HTMLVideoElement | null>
  src: string
  poster?: string
  texts: Record<'name' | 'mute' | 'unmute', I18nKey>
  pair: FilmPair
  playing: boolean
  muted: boolean
  onMutedChange: (muted: boolean) => void
}

function ComparedFilm({ video, src, poster, texts, pair, playing, muted, onMutedChange }: ComparedFilmProps) {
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
        onClick={() => pair.toggle()}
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
          onClick={() => pair.play()}
        >
          <Play className="i i-20 i-fill" />
        </button>
      )}
    </FilmFrame>
  )
}
