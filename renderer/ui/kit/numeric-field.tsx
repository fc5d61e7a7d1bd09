/*
 * Shows a number in a stepper and, on request, in a range slider, and reports changes through one
 * path that rounds first and limits afterwards. The number itself belongs to the caller; the only
 * state here is the text being typed, which covers the value until the field is left. Steps and
 * slider moves report at once.
 */
import { type KeyboardEvent, useState } from 'react'
import { RangeSlider } from './range-slider'
import { Stepper } from './stepper'

export interface NumericFieldProps {
  /** Missing counts as 0. */
  value?: number
  onChange: (value: number) => void
  min?: number
  max?: number
  step?: number
  /** Whole numbers; otherwise two decimals. */
  integer?: boolean
  slider?: boolean
  /** The unit behind the field. */
  suffix?: string
  ariaLabel?: string
}

/** A number to type, step or slide. Typed text counts when the field is left, or on Enter. */
export function NumericField({
  value = 0,
  onChange,
  min = Number.NEGATIVE_INFINITY,
  max = Number.POSITIVE_INFINITY,
  step = 1,
  integer = true,
  slider = false,
  suffix,
  ariaLabel,
}: NumericFieldProps) {
  // Null means nothing is being typed, so the field shows the caller's value; an empty string is a
  // field the user has emptied.
  const [typed, setTyped] = useState<string | null>(null)
  const clamp = (number: number) => Math.min(max, Math.max(min, number))
  // With integer off, 1.256 becomes 125.6, then 126, then 1.26.
  const round = (number: number) => (integer ? Math.round(number) : Math.round(number * 100) / 100)
  const report = (number: number) => onChange(clamp(round(number)))

  const commit = () => {
    setTyped(null)
    const text = typed?.trim()
    // Number('') is 0, so without the first check leaving an emptied field would report 0. Text
    // that is no finite number is dropped and the old value shows again.
    if (text && Number.isFinite(Number(text))) report(Number(text))
  }
  const stepBy = (direction: 1 | -1) => {
    setTyped(null)
    report(value + direction * step)
  }
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    // Leaving the field runs commit through onBlur, so Enter must not call it as well.
    if (event.key === 'Enter') event.currentTarget.blur()
    else if (event.key === 'ArrowUp') stepBy(1)
    else if (event.key === 'ArrowDown') stepBy(-1)
    else return
    event.preventDefault()
  }

  return (
    <span className="numeric-field">
      {slider && (
        <RangeSlider
          value={clamp(value)}
          min={min}
          max={max}
          step={step}
          origin={min < 0 && max > 0 ? 0 : min}
          aria-label={ariaLabel}
          onValueChange={report}
        />
      )}
      <Stepper
        value={typed ?? String(round(clamp(value)))}
        inputMode={integer ? 'numeric' : 'decimal'}
        aria-label={ariaLabel}
        onChange={(event) => setTyped(event.target.value)}
        onBlur={commit}
        onKeyDown={onKeyDown}
        onStep={stepBy}
      />
      {suffix && <span className="numeric-field__suffix">{suffix}</span>}
    </span>
  )
}
