/*
 * Lays a progress panel, with optional buttons, over the box around it while `open` is true. The
 * percent comes either from `useLinearProgress`, which also reports the end of the work through
 * `onComplete`, or directly from the caller. The overlay never closes itself: in both cases it
 * stays until the caller turns `open` off.
 */
import type { ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../kit/class-names'
import { useOpeningFocus } from '../kit/use-opening-focus'
import { AiLoadingPanel, type AiLoadingPanelProps } from './ai-loading-panel'
import { useLinearProgress } from './use-linear-progress'

export interface AiLoadingOverlayProps extends Pick<AiLoadingPanelProps, 'label' | 'stages' | 'statusText' | 'hint'> {
  open: boolean
  /** Read only when `uniform` is false. */
  progress?: number
  /** The percent walks by itself; otherwise the caller gives it and closes the overlay. */
  uniform?: boolean
  /**
   * Tells a uniform run that the work is done: the percent jumps to 100 and `onComplete` follows
   * after the delay. Without `uniform` it has no effect.
   */
  completing?: boolean
  /**
   * Comes from the walking percent alone, so a caller that gives its own `progress` never gets it.
   */
  onComplete?: () => void
  /**
   * Without a handler the button is not drawn at all; the same holds for `onBackground`.
   */
  onCancel?: () => void
  cancelLabel?: string
  cancelDisabled?: boolean
  onBackground?: () => void
  backgroundLabel?: string
  backgroundDisabled?: boolean
  /**
   * This, `startProgress` and `completeDelayMs` go on to the walk as they are; left out, they take
   * the defaults of `useLinearProgress`.
   */
  expectedDurationMs?: number
  startProgress?: number
  completeDelayMs?: number
  zIndex?: number
  testId?: string
  className?: string
}

/** The keys reach its buttons next, and no longer what lies below. */
const Content = ({ children }: { children: ReactNode }) => (
  <div ref={useOpeningFocus<HTMLDivElement>()} tabIndex={-1} className="ai-loading-overlay__content">
    {children}
  </div>
)

/** Covers the positioned box around it. */
export function AiLoadingOverlay({
  open,
  progress = 0,
  uniform = true,
  completing = false,
  onComplete,
  expectedDurationMs,
  startProgress,
  completeDelayMs,
  onCancel,
  cancelLabel,
  cancelDisabled = false,
  onBackground,
  backgroundLabel,
  backgroundDisabled = false,
  zIndex,
  testId = 'ai-loading-overlay',
  className,
  ...panel
}: AiLoadingOverlayProps) {
  const { t } = useI18n()
  // Must stand above the early return, as hooks have to run on each draw. Closing also makes the
  // walk inactive, which sets it back to 0 for the next opening.
  const walked = useLinearProgress({
    active: open && uniform,
    completing,
    onComplete,
    expectedDurationMs,
    startProgress,
    completeDelayMs,
  })
  // Returning nothing unmounts the content, so its opening focus is set up anew each time the
  // overlay opens.
  if (!open) return null
  return (
    <div className={classNames('ai-loading-overlay', className)} style={{ zIndex }} data-testid={testId}>
      <Content>
        <AiLoadingPanel {...panel} progress={uniform ? walked : progress} />
        {(onBackground || onCancel) && (
          <div className="ai-loading-overlay__buttons">
            {onBackground && (
              <button
                type="button"
                className="ai-loading-overlay__cancel ai-loading-overlay__background"
                data-testid={`${testId}-background`}
                disabled={backgroundDisabled}
                onClick={onBackground}
              >
                {backgroundLabel ?? t('workbench.remakeInBackground')}
              </button>
            )}
            {onCancel && (
              <button
                type="button"
                className="ai-loading-overlay__cancel"
                data-testid={`${testId}-cancel`}
                disabled={cancelDisabled}
                onClick={onCancel}
              >
                {cancelLabel ?? t('common.cancel')}
              </button>
            )}
          </div>
        )}
      </Content>
    </div>
  )
}
