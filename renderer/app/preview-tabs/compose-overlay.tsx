/*
 * Shows the state of the compose hook as a loading overlay: a message, a percentage once the
 * voice-over has a total, and a button to cancel the voice-over. The overlay is open while the
 * hook covers the tab and suppressed when that tab is not on screen. It keeps no state of its own.
 */
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { PlaybackLoadingOverlay } from '../../ui/progress/playback-loading-overlay'
import './compose-overlay.css'
import { COMPOSE_OVERLAY_MIN_MS, type Composing } from './use-compose-overlay'

// The preview page has fetched it by then; the window's first script does without.
const cancelDubbing = async () => (await import('../../workbench/dubbing/dubbing-job')).cancelDubbingJob()

/**
 * Undefined until a total is known, which also avoids dividing by zero. The result is rounded, so
 * 79 of 80, or 98.75, gives 99.
 */
const percentOf = ({ dubbing }: Composing) =>
  dubbing && dubbing.total > 0 ? Math.round((dubbing.done / dubbing.total) * 100) : undefined

function useMessage(composing: Composing): string {
  const { t } = useI18n()
  const { dubbing } = composing
  if (!dubbing) return t('app.composing')
  // Comes before the percentage, since a retry can happen at any progress.
  if (dubbing.retrying) {
    const { failedCount, round, totalRounds } = dubbing.retrying
    return t('mixEdit.toast.ttsRetry', { count: failedCount, round, total: totalRounds })
  }
  // From a rounded 99 on, the message speaks of the variants instead of the voice-over. An unknown
  // percentage counts as 0.
  return t((percentOf(composing) ?? 0) >= 99 ? 'app.composingVariants' : 'app.mixDubbing')
}

export interface ComposeOverlayProps {
  composing: Composing
  covering: boolean
  /** The tab that is being composed is on screen. */
  onTarget: boolean
}

export function ComposeOverlay({ composing, covering, onTarget }: ComposeOverlayProps) {
  const { t } = useI18n()
  const { dubbing } = composing
  // The cancel button needs both a voice-over and the cover, so it goes as soon as the overlay
  // starts to close.
  return (
    <PlaybackLoadingOverlay
      className="playback-loading-overlay compose-overlay"
      testId="mix-compose-overlay"
      appearance="light"
      open={covering}
      suppressed={!onTarget}
      expectedMs={COMPOSE_OVERLAY_MIN_MS}
      percent={percentOf(composing)}
      message={useMessage(composing)}
      messageNoWrap={Boolean(dubbing && !dubbing.retrying)}
    >
      {dubbing && covering && (
        <Button variant="secondary" size="sm" data-testid="mix-compose-overlay-cancel" onClick={cancelDubbing}>
          {t('common.cancel')}
        </Button>
      )}
    </PlaybackLoadingOverlay>
  )
}
