import { ChevronDown, ChevronUp } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from './class-names'

export interface StepperProps extends ComponentProps<'input'> {
  /** 1 for the upper button, -1 for the lower one. */
  onStep: (direction: 1 | -1) => void
}

/** A short field for a number. What typing and stepping do to the value is the caller's rule. */
export function Stepper({ onStep, className, style, disabled, ...rest }: StepperProps) {
  const { t } = useI18n()
  const button = (direction: 1 | -1, label: string, Icon: typeof ChevronUp) => (
    <button type="button" tabIndex={-1} aria-label={label} disabled={disabled} onClick={() => onStep(direction)}>
      <Icon className="i i-12" />
    </button>
  )
  return (
    <span className={classNames('stepper', className)} style={style}>
      <input type="text" {...rest} disabled={disabled} />
      <span>
        {button(1, t('numericField.increase'), ChevronUp)}
        {button(-1, t('numericField.decrease'), ChevronDown)}
      </span>
    </span>
  )
}
