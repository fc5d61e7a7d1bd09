import { useI18n } from '../../../../i18n/locale'
import { classNames } from '../../../../ui/kit/class-names'
import '../lines/line-row.css'
import './rewrite-lines.css'

/** As long as real lines; the pattern repeats. */
const ROW_WIDTHS = ['88%', '64%', '80%']

interface RewriteSkeletonProps {
  count: number
  /** Lines above it. */
  after?: number
  testId?: string
}

export function RewriteSkeleton({ count, after = 0, testId }: RewriteSkeletonProps) {
  const { t } = useI18n()
  return (
    <div role="status" aria-busy="true" aria-label={t('rewriteStream.waiting')} data-testid={testId}>
      {Array.from({ length: Math.max(1, count) }, (_, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: rows are all alike
        <div key={row} className="script-line">
          <span className="script-line__number">{after + row + 1}. </span>
          <div className="skel rewrite-lines__skeleton" style={{ width: ROW_WIDTHS[row % ROW_WIDTHS.length] }} />
        </div>
      ))}
    </div>
  )
}

interface RewriteStreamTextProps {
  texts: readonly string[]
  active?: boolean
  testId?: string
  ariaLabel?: string
}

export function RewriteStreamText({ texts, active = false, testId, ariaLabel }: RewriteStreamTextProps) {
  const { t } = useI18n()
  const lines = texts.length ? texts : ['']
  return (
    <div
      role="status"
      aria-busy="true"
      // Read out letter by letter it would be of no use.
      aria-live="off"
      aria-label={ariaLabel ?? t('rewriteStream.typing')}
      data-streaming={active}
      data-testid={testId}
    >
      <ScriptLines texts={lines} active={active} testId={testId} />
    </div>
  )
}

interface ScriptLinesProps {
  texts: readonly string[]
  active?: boolean
  dimmed?: boolean
  testId?: string
}

/** Lines that can't be edited at the moment. */
export function ScriptLines({ texts, active = false, dimmed = false, testId }: ScriptLinesProps) {
  return (
    <div className={classNames('rewrite-lines', dimmed && 'rewrite-lines--dimmed')}>
      {texts.map((text, index) => (
        <div
          // biome-ignore lint/suspicious/noArrayIndexKey: a line has no other identity
          key={index}
          className="script-line"
          data-testid={testId && `${testId}-line-${index}`}
        >
          <span className="script-line__number">{index + 1}. </span>
          <p className={classNames(active && index === texts.length - 1 && 'rewrite-lines__typed')}>{text}</p>
        </div>
      ))}
    </div>
  )
}
