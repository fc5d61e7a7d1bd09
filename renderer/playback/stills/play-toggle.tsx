/*
 * Draws a button with the sign for what a press will do, pause while playing and play otherwise;
 * other button properties pass straight through.
 */
import { Pause, Play } from 'lucide-react'
import type { ComponentProps } from 'react'
import './play-toggle.css'

interface PlayToggleProps extends ComponentProps<'button'> {
  playing: boolean
  'aria-label': string
}

/** In the corner of a picture that moves. */
export function PlayToggle({ playing, ...rest }: PlayToggleProps) {
  const Glyph = playing ? Pause : Play
  return (
    <button type="button" className="play-toggle" {...rest}>
      <Glyph className="i i-fill" />
    </button>
  )
}
