import { useState } from 'react'
import { clamp } from '../../../../../common/numbers'
import { useI18n } from '../../../../i18n/locale'
import { CountField } from '../../controls/count-field'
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
      <CountField
        {...{ value, min, max, disabled }}
        className="rewrite-count__field"
        decreaseLabel={t('batchRewrite.decreaseAria')}
        increaseLabel={t('batchRewrite.increaseAria')}
        data-testid="batch-rewrite-count"
        onStep={onChange}
      >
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
      </CountField>
      {t('batchRewrite.perShot')}
    </span>
  )
}
