/*
 * A native range input controlled by its caller. It passes the value and the start of the filled
 * part to the stylesheet as percentages in two custom properties, and reports changes as numbers.
 */
import type { ComponentProps, CSSProperties } from 'react'
import { classNames } from './class-names'

export interface RangeSliderProps extends Omit<ComponentProps<'input'>, 'value' | 'min' | 'max' | 'step' | 'type'> {
  value: number
  onValueChange: (value: number) => void
  min?: number
  max?: number
  step?: number
  /** The filled part begins here; at the left end by default. */
  origin?: number
}

export function RangeSlider({
  value,
  onValueChange,
  min = 0,
  max = 100,
  step = 1,
  origin = min,
  className,
  style,
  ...rest
}: RangeSliderProps) {
  const shareOf = (point: number) => {
    // From -50 to 50, a value of 25 gives 75% and an origin of 0 gives 50%. The tiny divisor keeps
    // equal bounds from dividing 0 by 0.
    const share = ((point - min) / Math.max(max - min, Number.EPSILON)) * 100
    return `${Math.min(100, Math.max(0, share))}%`
  }
  return (
    <input
      {...rest}
      type="range"
      className={classNames('ui-slider', className)}
      style={
        { ...style, '--ui-slider-progress': shareOf(value), '--ui-slider-origin': shareOf(origin) } as CSSProperties
      }
      min={min}
      max={max}
      step={step}
      value={value}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value}
      onChange={(event) => onValueChange(Number(event.target.value))}
    />
  )
}
