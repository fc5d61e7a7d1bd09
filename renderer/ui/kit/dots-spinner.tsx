import type { CSSProperties } from 'react'
import { classNames } from './class-names'

const DOTS = [0, 1, 2, 3, 4, 5, 6, 7]

/** Measures come from --dots-spinner-size, --dots-spinner-dot and --dots-spinner-color. */
export function DotsSpinner({ className }: { className?: string }) {
  return (
    <span className={classNames('dots-spinner', className)} aria-hidden="true">
      {DOTS.map((dot) => (
        <i key={dot} style={{ '--k': dot } as CSSProperties} />
      ))}
    </span>
  )
}
