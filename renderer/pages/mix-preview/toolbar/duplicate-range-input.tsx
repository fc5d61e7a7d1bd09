import { type KeyboardEvent, useState } from 'react'
import { clamp } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import type { PercentRange } from '../variants/use-variant-list'

/** Keeps the present bound where no digit was typed. */
export function parsePercentInput(text: string, current: number): number {
  const digits = text.replace(/\D/g, '')
  return digits ? clamp(Number(digits), 0, 100) : current
}

interface DuplicateRangeInputProps {
  testId: string
  value: PercentRange
  onChange: (range: PercentRange) => void
}

/** Takes effect when a field is left. */
export function DuplicateRangeInput({ testId, value, onChange }: DuplicateRangeInputProps) {
  const { t } = useI18n()
  const [typed, setTyped] = useState<{ min?: string; max?: string }>({})
  const commit = () => {
    const min = parsePercentInput(typed.min ?? '', value.min)
    const max = parsePercentInput(typed.max ?? '', value.max)
    const range = { min: Math.min(min, max), max: Math.max(min, max) }
    setTyped({})
    if (range.min !== value.min || range.max !== value.max) onChange(range)
  }
  const fieldOf = (bound: keyof PercentRange) => ({
    inputMode: 'numeric' as const,
    'aria-label': t(`mixPreview.duplicate.${bound}`),
    'data-testid': `${testId}-${bound}`,
    value: typed[bound] ?? String(value[bound]),
    onChange: (event: { target: HTMLInputElement }) => setTyped({ ...typed, [bound]: event.target.value }),
    onFocus: (event: { target: HTMLInputElement }) => event.target.select(),
    onBlur: commit,
    onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => event.key === 'Enter' && event.currentTarget.blur(),
  })
  return (
    <span className="duplicate-range num" data-testid={testId}>
      <input {...fieldOf('min')} />% — <input {...fieldOf('max')} />%
    </span>
  )
}
