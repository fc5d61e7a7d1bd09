import { Minus, Plus } from 'lucide-react'
import { useEffect, useState } from 'react'
import { clamp } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import { clampExportCount, MAX_EXPORT_COUNT, MIN_EXPORT_COUNT } from '../document/export-config'
import './export-count-stepper.css'

interface ExportCountStepperProps {
  value: number
  onChange: (value: number) => void
  min?: number
  max?: number
}

export function ExportCountStepper({
  value,
  onChange,
  min = MIN_EXPORT_COUNT,
  max = MAX_EXPORT_COUNT,
}: ExportCountStepperProps) {
  const { t } = useI18n()
  const [text, setText] = useState(String(value))
  useEffect(() => setText(String(value)), [value])
  const toCount = (count: number) => clamp(clampExportCount(count), min, max)
  const typed = (next: string) => {
    setText(next)
    if (next.trim() && Number.isFinite(Number(next))) onChange(toCount(Number(next)))
  }
  const settle = () => {
    const count = text.trim() && Number.isFinite(Number(text)) ? toCount(Number(text)) : min
    setText(String(count))
    onChange(count)
  }
  return (
    <span className="easy-mix-count" data-testid="easy-mix-export-count">
      <button
        type="button"
        aria-label={t('easyMix.exportCount.decrease')}
        disabled={value <= min}
        onClick={() => onChange(toCount(value - 1))}
      >
        <Minus className="i i-14" />
      </button>
      <input
        type="number"
        {...{ min, max }}
        value={text}
        aria-label={t('easyMix.exportCount.label')}
        onChange={(event) => typed(event.target.value)}
        onBlur={settle}
      />
      <button
        type="button"
        aria-label={t('easyMix.exportCount.increase')}
        disabled={value >= max}
        onClick={() => onChange(toCount(value + 1))}
      >
        <Plus className="i i-14" />
      </button>
    </span>
  )
}
