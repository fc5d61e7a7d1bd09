import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../../../common/numbers'
import { TextInput } from '../../../ui/kit/text-fields'
import './share-field.css'

export interface ShareFieldProps {
  /** 0 to 100. */
  value: number
  label: string
  onChange: (value: number) => void
}

const numberIn = (text: string): number => Number(text) || 0
/** Includes what is still being typed, such as "12." */
const isPlainNumber = (text: string): boolean => /^(?:\d+\.?\d*|\.\d*)$/.test(text)

/** Every key counts at once; what can't be a share gives way to the one that was taken in its place. */
export function ShareField({ value, label, onChange }: ShareFieldProps) {
  const [typed, setTyped] = useState('')
  const input = useRef<HTMLInputElement>(null)
  const keepsTyped = isPlainNumber(typed) && numberIn(typed) === value

  // An emptied field shows 0, which the next digit replaces.
  const emptied = useRef(false)
  useLayoutEffect(() => {
    if (emptied.current) input.current?.select()
    emptied.current = false
  })

  const take = (text: string) => {
    emptied.current = !isPlainNumber(text)
    setTyped(text)
    onChange(clamp(numberIn(text), 0, 100))
  }
  const step = (event: KeyboardEvent) => {
    const direction = { ArrowUp: 1, ArrowDown: -1 }[event.key]
    if (!direction) return
    event.preventDefault()
    take(String(clamp(value + direction, 0, 100)))
  }

  return (
    <TextInput
      ref={input}
      className="mix-settings-share num"
      role="spinbutton"
      inputMode="decimal"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={value}
      value={keepsTyped ? typed : String(value)}
      onChange={(event) => take(event.target.value)}
      onKeyDown={step}
      onBlur={() => setTyped('')}
    />
  )
}
