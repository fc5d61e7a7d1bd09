import { useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { CountField } from '../controls/count-field'
import { clampExportCount, MAX_EXPORT_COUNT, MIN_EXPORT_COUNT } from '../document/export-config'

interface ExportCountStepperProps {
  value: number
  onChange: (value: number) => void
}

const BOUNDS = { min: MIN_EXPORT_COUNT, max: MAX_EXPORT_COUNT }
const isNumber = (text: string) => text.trim() !== '' && Number.isFinite(Number(text))

export function ExportCountStepper({ value, onChange }: ExportCountStepperProps) {
  const { t } = useI18n()
  const [text, setText] = useState(String(value))
  useEffect(() => setText(String(value)), [value])
  const type = (next: string) => {
    setText(next)
    if (isNumber(next)) onChange(clampExportCount(Number(next)))
  }
  const settle = () => {
    const count = isNumber(text) ? clampExportCount(Number(text)) : MIN_EXPORT_COUNT
    setText(String(count))
    onChange(count)
  }
  return (
    <CountField
      {...BOUNDS}
      value={value}
      decreaseLabel={t('easyMix.exportCount.decrease')}
      increaseLabel={t('easyMix.exportCount.increase')}
      data-testid="easy-mix-export-count"
      onStep={onChange}
    >
      <input
        type="number"
        {...BOUNDS}
        value={text}
        aria-label={t('easyMix.exportCount.label')}
        onChange={(event) => type(event.target.value)}
        onBlur={settle}
      />
    </CountField>
  )
}
