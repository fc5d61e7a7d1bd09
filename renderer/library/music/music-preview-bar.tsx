import { X } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { IconButton } from '../../ui/kit/button'
import { RangeSlider } from '../../ui/kit/range-slider'
import { formatClock } from '../material/format'
import './music-preview-bar.css'
import type { MusicPreview } from './use-music-preview'

export const MusicPlayGlyph = ({ playing, size = 14 }: { playing: boolean; size?: number }) => (
  <svg width={size} height={size} viewBox="0 0 16 16" fill="currentColor" aria-hidden="true">
    {playing ? (
      <>
        <rect x="3" y="2.5" width="3.6" height="11" rx="1.2" />
        <rect x="9.4" y="2.5" width="3.6" height="11" rx="1.2" />
      </>
    ) : (
      <path d="M4 3.2c0-.9 1-1.5 1.8-1l7.4 4.7c.7.5.7 1.6 0 2.1l-7.4 4.8c-.8.5-1.8-.1-1.8-1z" />
    )}
  </svg>
)

/** Draws the player of an audition; nothing is seen of it until a piece is chosen. */
export function MusicPreviewBar({ preview }: { preview: MusicPreview }) {
  return (
    <>
      <audio
        ref={preview.audioRef}
        preload="metadata"
        hidden
        data-testid="music-preview-audio"
        {...preview.audioEventHandlers}
      />
      {preview.activeMusic && <OpenBar preview={preview} music={preview.activeMusic} />}
    </>
  )
}

function OpenBar({ preview, music }: { preview: MusicPreview; music: NonNullable<MusicPreview['activeMusic']> }) {
  const { t } = useI18n()
  const { musicPlaying: playing, musicCurrentTime: time, musicDuration: duration, musicError: error } = preview
  const label = [music.name, music.meta].filter(Boolean).join(' — ')
  const length = Math.max(duration, 0.01)
  return (
    <section className="music-bar" data-testid="music-preview-player">
      <button
        type="button"
        className="music-bar__cover"
        aria-label={t(playing ? 'musicPreview.pauseAria' : 'musicPreview.playAria')}
        data-testid="music-preview-toggle"
        onClick={() => void preview.toggleMusicPreview(music)}
      >
        {music.cover ? <img src={music.cover} alt="" /> : '♪'}
        <MusicPlayGlyph playing={playing} size={12} />
      </button>
      <p className={error ? 'music-bar__title is-error cut' : 'music-bar__title cut'} title={label}>
        {error || label}
      </p>
      <IconButton label={t('musicPreview.closeAria')} onClick={preview.stopMusicPreview}>
        <X className="i i-14" />
      </IconButton>
      <div className="music-bar__progress num">
        <span>
          {formatClock(time)} | {formatClock(duration)}
        </span>
        <RangeSlider
          value={Math.min(time, length)}
          max={length}
          step={0.1}
          aria-label={t('musicPreview.progressAria')}
          data-testid="music-preview-progress"
          onValueChange={preview.seekMusic}
        />
      </div>
    </section>
  )
}
