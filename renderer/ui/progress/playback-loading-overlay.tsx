/*
 * Shows a spinner, a message and a percent while `open` is true, and leaves in two steps once it
 * turns false. After a short delay the phase goes from shown to finishing, which puts the percent
 * at 100. `useEasedProgress` then holds that for a while and calls back to hide the overlay.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { clamp } from '../../../common/numbers'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../kit/class-names'
import { DotsSpinner } from '../kit/dots-spinner'
import { useEasedProgress } from './use-eased-progress'

/**
 * Work that starts again within this time cancels the exit, so 100% never flashes up between two
 * loads.
 */
export const PLAYBACK_OVERLAY_FINISH_DELAY_MS = 150
/**
 * How long 100% stays visible before the overlay goes.
 */
export const PLAYBACK_OVERLAY_HOLD_MS = 420
/** From `open` turning false to the overlay being gone. */
export const PLAYBACK_OVERLAY_EXIT_MS = PLAYBACK_OVERLAY_FINISH_DELAY_MS + PLAYBACK_OVERLAY_HOLD_MS

export interface PlaybackLoadingOverlayProps {
  open: boolean
  message?: string
  messageNoWrap?: boolean
  /** Takes the place of the class that lays the overlay over its positioned box. */
  className?: string
  testId?: string
  /** The percent comes near 99 after this time. */
  expectedMs?: number
  /** Known progress; without it the percent moves by itself. */
  percent?: number | null
  appearance?: 'dark' | 'light'
  /** Hides the overlay at once, without its exit. */
  suppressed?: boolean
  /** Below the percent, such as a way to give up. */
  children?: ReactNode
}

/**
 * `finishing` is the hold at 100%; it is reached only from `shown`.
 */
type Phase = 'hidden' | 'shown' | 'finishing'

export function PlaybackLoadingOverlay({
  open,
  message,
  messageNoWrap = false,
  className = 'playback-loading-overlay',
  testId = 'playback-loading-overlay',
  expectedMs,
  percent,
  appearance = 'dark',
  suppressed = false,
  children,
}: PlaybackLoadingOverlayProps) {
  const { t } = useI18n()
  const [phase, setPhase] = useState<Phase>(open ? 'shown' : 'hidden')
  const finishing = phase === 'finishing'

  useEffect(() => {
    // Opening again also brings a finishing overlay back to `shown`, while suppressing drops
    // whatever phase it was in.
    if (open || suppressed) {
      setPhase(suppressed ? 'hidden' : 'shown')
      return
    }
    // An overlay that was never shown stays hidden instead of playing an exit.
    const finish = () => setPhase((current) => (current === 'shown' ? 'finishing' : current))
    const timer = window.setTimeout(finish, PLAYBACK_OVERLAY_FINISH_DELAY_MS)
    return () => window.clearTimeout(timer)
  }, [open, suppressed])

  // The time constant is in seconds: 1430 ms gives about 0.31, so 4.6 constants pass in the
  // expected time and the curve reaches 1 - e^-4.6, or 99%. Zero or a missing time leaves the
  // hook's default.
  const eased = useEasedProgress({
    active: phase !== 'hidden',
    completing: finishing,
    timeConstant: expectedMs && expectedMs > 0 ? expectedMs / 4600 : undefined,
    holdMs: PLAYBACK_OVERLAY_HOLD_MS,
    onComplete: () => setPhase('hidden'),
  })
  // `open` is asked as well because the phase follows only in an effect, after the first draw; the
  // overlay must not miss that draw.
  if (suppressed || (phase === 'hidden' && !open)) return null

  // Rounding alone would turn 99.7 into 100 before the work is done, so it stops at 99 until the
  // exit.
  const known = finishing ? 100 : clamp(Math.round(percent ?? 0), 0, 99)
  const light = appearance === 'light'
  // Adds the modifiers to a part's class; a modifier that is false adds nothing.
  const part = (name: string, ...modifiers: (string | false)[]) =>
    classNames(
      `playback-loading-overlay__${name}`,
      ...modifiers.map((modifier) => modifier && `playback-loading-overlay__${name}--${modifier}`),
    )
  return (
    <div className={className} role="status" aria-live="polite" data-testid={testId}>
      <div className={part('panel', light && 'light', light && messageNoWrap && 'wide')}>
        <DotsSpinner className={part('spinner', light && 'light')} />
        <span className={part('text', light && 'light', messageNoWrap && 'nowrap')}>
          {message ?? t('common.editorLoading')}
        </span>
        <span className={part('percent', light && 'light')} data-testid="playback-loading-percent">
          {percent === undefined || percent === null ? eased : known}%
        </span>
        {children}
      </div>
    </div>
  )
}
