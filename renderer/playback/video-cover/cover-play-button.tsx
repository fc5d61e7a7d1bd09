import { Play, ZoomIn } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import './video-cover.css'

export interface CoverPlayButtonProps {
  onPlay: () => void
  playAriaLabel?: string
  playTestId?: string
  variant?: 'play' | 'zoom'
}

/** Clicks and presses stay here, so that the card below is neither opened nor selected. */
export function CoverPlayButton({ onPlay, playAriaLabel, playTestId, variant = 'play' }: CoverPlayButtonProps) {
  const { t } = useI18n()
  const zooms = variant === 'zoom'
  const label = playAriaLabel ?? t(zooms ? 'previewPanel.zoom' : 'previewPanel.play')
  return (
    <button
      type="button"
      className={classNames('home-inspire__play-btn', zooms && 'is-zoom')}
      aria-label={label}
      title={label}
      data-testid={playTestId}
      onMouseDown={(event) => event.stopPropagation()}
      onPointerDown={(event) => event.stopPropagation()}
      onClick={(event) => {
        event.stopPropagation()
        onPlay()
      }}
    >
      {zooms ? <ZoomIn className="i" /> : <Play className="i i-fill" />}
    </button>
  )
}
