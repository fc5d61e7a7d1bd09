/*
 * Draws the controls of a player: the play button and, depending on chrome, the clock, the seek
 * bar and the fullscreen button. What it shows is read from the playable through usePlayable, and
 * clicks go out through the callbacks, so the bar keeps no state of its own.
 */
import { Maximize, Minimize, Pause, Play } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { formatClock } from '../../library/material/format'
import { classNames } from '../../ui/kit/class-names'
import type { Playable } from '../controls/playable'
import { SeekBar } from '../controls/seek-bar'
import { usePlayable } from '../controls/use-playable'

export type PlayerChrome = 'full' | 'lite' | 'below' | 'minimal'

export interface PlayerBarProps {
  playable: Playable
  /**
   * Players with "minimal" chrome have no bar, so the caller has to rule that value out first.
   */
  chrome: Exclude<PlayerChrome, 'minimal'>
  disabled: boolean
  /**
   * Without it there is no fullscreen button, and "below" shows none even with it.
   */
  fullscreen?: { isFullscreen: boolean; toggleFullscreen: () => void }
  onToggle: () => void
  onSeek?: () => void
}

/**
 * Gives a string and not an object, so two moments that read the same are equal when compared.
 */
export const clockTextOf = ({ time, duration }: Playable): string => `${formatClock(time)}/${formatClock(duration)}`

/** "full" and "lite" lie over the picture, "below" under it. */
export function PlayerBar({ playable, chrome, disabled, fullscreen, onToggle, onSeek }: PlayerBarProps) {
  const { t } = useI18n()
  const isPlaying = usePlayable(playable, (now) => now.isPlaying)
  // Selects a yes or no instead of the duration itself. A duration of 0 disables only the seek
  // bar; the play button depends on disabled alone.
  const isEmpty = usePlayable(playable, ({ duration }) => duration <= 0)
  // Made once and put in one of two places: above the row for "full", inside it for "below".
  // "lite" shows neither this nor the clock.
  const seekBar = (
    <SeekBar
      playable={playable}
      label={t('variantPlayer.progressAria')}
      disabled={disabled || isEmpty}
      onSeek={onSeek}
    />
  )
  // Both icons show what a click will do, not the present state.
  const Glyph = isPlaying ? Pause : Play
  const Frame = fullscreen?.isFullscreen ? Minimize : Maximize
  return (
    <div className={classNames('player-bar', `player-bar--${chrome}`)}>
      {chrome === 'full' && seekBar}
      <div className="player-bar__row num">
        <button
          type="button"
          aria-label={t(isPlaying ? 'variantPlayer.pause' : 'variantPlayer.play')}
          data-instant-tip={t(isPlaying ? 'variantPlayer.pause' : 'variantPlayer.play')}
          disabled={disabled}
          onClick={onToggle}
        >
          <Glyph className="i i-14 i-fill" />
        </button>
        {chrome !== 'lite' && <ClockText playable={playable} />}
        {chrome === 'below' && seekBar}
        {fullscreen && chrome !== 'below' && (
          <button
            type="button"
            className="player-bar__end"
            aria-label={t(fullscreen.isFullscreen ? 'variantPlayer.exitFullscreen' : 'variantPlayer.fullscreen')}
            data-instant-tip={t(fullscreen.isFullscreen ? 'variantPlayer.exitFullscreen' : 'variantPlayer.fullscreen')}
            onClick={fullscreen.toggleFullscreen}
          >
            <Frame className="i i-14" />
          </button>
        )}
      </div>
    </div>
  )
}

/**
 * A component of its own, so that the running time renders just this span again and not the whole
 * bar.
 */
function ClockText({ playable }: { playable: Playable }) {
  return <span>{usePlayable(playable, clockTextOf)}</span>
}
