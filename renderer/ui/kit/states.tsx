/*
 * Draws what stands in for content: an empty place, a failure, or progress under way. The first
 * two share the `empty` class and accept an extra class from the caller. A failure can be retried
 * in two ways through the same `onRetry`: the hook calls it with true while the box is visible,
 * and the button calls it with false. Texts given as strings may be adapted to the locale, while
 * other nodes are drawn as they come.
 */
import { CloudOff } from 'lucide-react'
import { type CSSProperties, type ReactNode, useRef } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from './button'
import { classNames } from './class-names'
import { type Retry, useRetryWhileSeen } from './use-retry-while-seen'

export interface EmptyStateProps {
  title: ReactNode
  /** What to do about it. */
  hint?: ReactNode
  children?: ReactNode
  className?: string
}

/** Empty slots and the playhead. A Chinese text that ends in 哦 trails off, as one says it. */
export function EmptyState({ title, hint, children, className }: EmptyStateProps) {
  const { locale } = useI18n()
  // Only a plain string can be checked for its ending; a title built from elements is left as it
  // is.
  const trailsOff = locale === 'zh-CN' && typeof title === 'string' && title.endsWith('哦')
  return (
    <div className={classNames('empty', className)}>
      <svg className="empty__slots" viewBox="0 0 120 84" fill="none" aria-hidden="true">
        <g stroke="var(--ui-line-hover)" strokeWidth="1.5" strokeDasharray="4 4">
          <rect x="4" y="20" width="25" height="44" rx="5" />
          <rect x="34" y="20" width="41" height="44" rx="5" />
          <rect x="80" y="20" width="36" height="44" rx="5" />
        </g>
        <path d="M54.5 12v62" stroke="var(--glow)" strokeWidth="2.5" strokeLinecap="round" />
        <path d="M49 6h11v5.5L54.5 16 49 11.5z" fill="var(--glow)" />
      </svg>
      {trailsOff ? `${title}～` : title}
      {hint && <small>{hint}</small>}
      {children}
    </div>
  )
}

export interface ErrorStateProps {
  /** What failed; "加载失败" by default. */
  title?: ReactNode
  message?: ReactNode
  /**
   * Without it there is neither a button nor any retry in the background.
   */
  onRetry?: Retry
  className?: string
}

export function ErrorState({ title, message, onRetry, className }: ErrorStateProps) {
  const { t, fromChinese } = useI18n()
  const box = useRef<HTMLDivElement>(null)
  // Called on every render, as hooks must be; with `onRetry` undefined it sets up no timer and no
  // listener.
  useRetryWhileSeen(box, onRetry)
  // An undefined title passes through unchanged, which lets the `??` below fall back to the common
  // text.
  const told = (text: ReactNode) => (typeof text === 'string' ? fromChinese(text) : text)
  return (
    <div ref={box} className={classNames('empty', className)} role="alert">
      <CloudOff className="i i-32 empty__failed" />
      {told(title) ?? t('common.loadFailed')}
      {message && <small>{told(message)}</small>}
      {onRetry && (
        <Button variant="secondary" size="sm" className="empty__retry" onClick={() => onRetry(false)}>
          {t('common.retry')}
        </Button>
      )}
    </div>
  )
}

export interface ProgressBarProps {
  /** 0 to 100. */
  percent: number
  /**
   * Read out by screen readers only; the bar itself shows no text.
   */
  label: string
  failed?: boolean
  className?: string
}

export function ProgressBar({ percent, label, failed = false, className }: ProgressBarProps) {
  // Keeps the bar within its track: 130 becomes 100 and -5 becomes 0. The drawn length keeps its
  // fraction while the announced value is rounded, so 33.4 is drawn as 33.4% and announced as 33.
  const value = Math.min(100, Math.max(0, percent))
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(value)}
      className={classNames('bar', failed && 'is-error', className)}
      style={{ '--v': `${value}%` } as CSSProperties}
    />
  )
}
