/*
 * Draws one progress bar with its number, an optional hint and a line of text for the current
 * stage. The percent is limited once and then feeds the bar, the number and the choice of stage,
 * while a status text from the caller goes before the stage's own. It holds no state, so it can
 * stand in the overlay or alone.
 */
import { clamp } from '../../../common/numbers'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../kit/class-names'
import { AI_LOADING_STAGES, type LoadingStage, stageTextFor } from './loading-stages'

export interface AiLoadingPanelProps {
  /** Shown when no stage fits. */
  label: string
  /**
   * May lie outside 0 to 100 and may have fractions; it is limited before use.
   */
  progress: number
  stages?: readonly LoadingStage[]
  /** Takes the place of the stage's text. */
  statusText?: string
  hint?: string
  className?: string
  /** For use inside dialogs. */
  compact?: boolean
}

export function AiLoadingPanel({
  label,
  progress,
  stages = AI_LOADING_STAGES,
  statusText,
  hint,
  className,
  compact = false,
}: AiLoadingPanelProps) {
  const { fromChinese } = useI18n()
  const percent = clamp(progress, 0, 100)
  // Only the number is rounded. The bar and the stage use the exact percent, so the bar moves
  // smoothly and 15.2 shows 15 while already in the stage after 15.
  const shown = Math.round(percent)
  // A status of nothing but spaces counts as none, and the stage text is shown.
  const text = statusText?.trim() ? fromChinese(statusText) : stageTextFor(percent, stages, label)
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: the number stands beside the text that is read out
    <div
      className={classNames('ai-loading-overlay__panel', compact && 'ai-loading-overlay__panel--compact', className)}
      role="status"
      aria-live="polite"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={shown}
    >
      <div className="ai-loading-overlay__track">
        <div className="ai-loading-overlay__fill" style={{ width: `${percent}%` }}>
          <div className="ai-loading-overlay__bar">
            <i className="ai-loading-overlay__bar-gloss" />
            <i className="ai-loading-overlay__bar-sheen" />
            <i className="ai-loading-overlay__bar-tip" />
          </div>
          <div className="ai-loading-overlay__percent-bubble">
            {shown}
            <small>%</small>
          </div>
        </div>
      </div>
      {hint?.trim() && (
        <p className="ai-loading-overlay__hint" data-testid="ai-loading-hint">
          {fromChinese(hint.trim())}
        </p>
      )}
      <AiLoadingStageText text={text} />
    </div>
  )
}

function AiLoadingStageText({ text }: { text: string }) {
  // The text is its own key, so a new text makes a new paragraph element, and an animation bound
  // to its appearance starts again; an unchanged text keeps its element.
  return (
    <div className="ai-loading-overlay__stage-slot">
      <p key={text} className="ai-loading-overlay__stage-text">
        {text}
      </p>
    </div>
  )
}
