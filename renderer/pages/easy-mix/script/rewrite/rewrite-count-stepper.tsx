import { Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { clamp } from '../../../../../common/numbers'
import { useI18n } from '../../../../i18n/locale'
import '../../wizard/export-count-stepper.css'
import './rewrite-count-stepper.css'

interface RewriteCountStepperProps {
  value: number
  min: number
  max: number
  disabled?: boolean
  onChange: (value: number) => void
}

/** How many new lines each shot gets. */
export function RewriteCountStepper({ value, min, max, disabled, onChange }: RewriteCountStepperProps) {
  const { t } = useI18n()
  const [typed, setTyped] = useState<string>()
  const type = (text: string) => {
    const digits = text.replace(/\D/g, '')
    const count = Number(digits)
    setTyped(count > max ? String(max) : digits)
    if (digits) onChange(clamp(count, min, max))
  }
  return (
    <span className="rewrite-count">
      <span className="easy-mix-count rewrite-count__field" data-testid="batch-rewrite-count">
        <button
          type="button"
          aria-label={t('batchRewrite.decreaseAria')}
          disabled={disabled || value <= min}
          onClick={() => onChange(Math.max(min, value - 1))}
        >
          <Minus className="i i-14" />
        </button>
        <input
          type="text"
          inputMode="numeric"
          value={typed ?? value}
          disabled={disabled}
          aria-label={t('batchRewrite.count')}
          data-testid="batch-rewrite-count-input"
          onFocus={({ currentTarget }) => currentTarget.select()}
          onChange={(event) => type(event.target.value)}
          onBlur={() => setTyped(undefined)}
          onKeyDown={(event) => {
            if (event.key === 'Enter') event.currentTarget.blur()
          }}
        />
        <button
          type="button"
          aria-label={t('batchRewrite.increaseAria')}
          disabled={disabled || value >= max}
          onClick={() => onChange(Math.min(max, value + 1))}
        >
          <Plus className="i i-14" />
        </button>
      </span>
      {t('batchRewrite.perShot')}
    </span>
  )
}
