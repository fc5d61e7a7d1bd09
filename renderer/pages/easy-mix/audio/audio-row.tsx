import { Check, Pause, Play, Plus } from 'lucide-react'
import { memo } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import './audio-row.css'

export interface AudioRowProps {
  id: string
  kind: 'voice' | 'bgm'
  title: string
  meta: string
  coverUrl?: string
  hasSample: boolean
  playing: boolean
  /** The row last clicked. */
  isSelected: boolean
  isLocated: boolean
  isChosen: boolean
  onPlay: (id: string) => void
  onChoose: (id: string, isChosen: boolean) => void
  previewTestId: string
  addTestId: string
}

/** A voice or a piece of music: a click lets it sound, the button at its end chooses it. */
export const AudioRow = memo(function AudioRow({ id, kind, title, meta, playing, isChosen, ...row }: AudioRowProps) {
  const { t } = useI18n()
  const Glyph = playing ? Pause : Play
  const attribute = kind === 'voice' ? { 'data-voice-id': id } : { 'data-bgm-id': id }
  return (
    <li
      className={classNames('easy-mix-audio', row.isSelected && 'is-selected', row.isLocated && 'is-located')}
      {...attribute}
    >
      <button
        type="button"
        className={classNames('easy-mix-audio__play', kind === 'bgm' && 'is-cover', playing && 'is-playing')}
        style={row.coverUrl ? { backgroundImage: `url(${JSON.stringify(row.coverUrl)})` } : undefined}
        aria-label={t(playing ? 'easyMix.audio.pause' : 'easyMix.audio.play')}
        disabled={!row.hasSample}
        data-testid={row.previewTestId}
        onClick={() => row.onPlay(id)}
      >
        <Glyph className="i i-14 i-fill" />
      </button>
      <button type="button" className="easy-mix-audio__main" tabIndex={-1} onClick={() => row.onPlay(id)}>
        <span className="cut" title={title}>
          {title}
        </span>
        <small className="cut num">{meta}</small>
      </button>
      <Button
        variant="ghost"
        size="sm"
        className={classNames('easy-mix-audio__choose', isChosen && 'is-chosen')}
        data-testid={row.addTestId}
        onClick={() => row.onChoose(id, !isChosen)}
      >
        {isChosen ? <Check className="i i-14" /> : <Plus className="i i-14" />}
        {t(isChosen ? 'easyMix.audio.remove' : 'easyMix.audio.add')}
      </Button>
    </li>
  )
})
