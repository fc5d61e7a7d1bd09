/*
 * Frames one picture of the comparison and puts the shared controls over it. A click on the
 * picture and the play button both toggle the `films` object that is passed in, so stages given
 * the same object play and pause together. Whether it plays is read back through `usePlayable` and
 * not kept here.
 */
import { Minimize2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { formatClock } from '../../../library/material/format'
import { usePlayable } from '../../../playback/controls/use-playable'
import type { FilmsInStep } from '../../../playback/in-step/films-in-step'
import { PlayToggle } from '../../../playback/stills/play-toggle'
import { IconButton } from '../../../ui/kit/button'
import './compare-stage.css'

interface CompareStageProps {
  films: FilmsInStep
  /** Seconds of what is shown. */
  length: number
  onShrink: () => void
  children: ReactNode
}

/** One of the two pictures, with the buttons that both share. */
export function CompareStage({ films, length, onShrink, children }: CompareStageProps) {
  const { t } = useI18n()
  const playing = usePlayable(films, ({ isPlaying }) => isPlaying)
  // Once `hasFailed` is set the left side ends the expression, so neither the picture nor the
  // button reaches `films.toggle()` until that flag is cleared.
  const toggle = () => films.hasFailed || films.toggle()
  return (
    <div className="easy-mix-stage">
      {/* biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: the button beside it does the same by keyboard */}
      <div className="easy-mix-stage__picture" onClick={toggle}>
        {children}
      </div>
      <IconButton
        className="easy-mix-stage__shrink"
        label={t('easyMixCompare.zoomOut')}
        aria-label={t('easyMixCompare.zoomOutAria')}
        data-testid="easy-mix-compare-shrink"
        onClick={onShrink}
      >
        <Minimize2 className="i" />
      </IconButton>
      <PlayToggle
        playing={playing}
        aria-label={t(playing ? 'easyMixCompare.pause' : 'easyMixCompare.play')}
        data-testid="easy-mix-compare-play-fab"
        onClick={toggle}
      />
      <span className="tag tag--film easy-mix-stage__length">{formatClock(length)}</span>
    </div>
  )
}
