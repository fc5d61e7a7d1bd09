import { Minus, Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import { classNames } from '../../../ui/kit/class-names'
import './count-field.css'

interface CountFieldProps {
  value: number
  min: number
  max: number
  disabled?: boolean
  decreaseLabel: string
  increaseLabel: string
  className?: string
  'data-testid': string
  /** Only values that differ by one, and between `min` and `max`. */
  onStep: (value: number) => void
  /** The field. What typing does to the value is the caller's rule. */
  children: ReactNode
}

/** A number between the buttons that lower and raise it. */
export function CountField({ value, min, max, disabled = false, onStep, children, ...rest }: CountFieldProps) {
  return (
    <span className={classNames('easy-mix-count', rest.className)} data-testid={rest['data-testid']}>
      <button
        type="button"
        aria-label={rest.decreaseLabel}
        disabled={disabled || value <= min}
        onClick={() => onStep(value - 1)}
      >
        <Minus className="i i-14" />
      </button>
      {children}
      <button
        type="button"
        aria-label={rest.increaseLabel}
        disabled={disabled || value >= max}
        onClick={() => onStep(value + 1)}
      >
        <Plus className="i i-14" />
      </button>
    </span>
  )
}
