import { type ComponentProps, useEffect, useRef } from 'react'
import { Button } from '../ui/kit/button'
import { TextInput } from '../ui/kit/text-fields'
import './code-field.css'
import { CODE_DIGITS, digitsOf, PHONE_DIGITS } from './phone'

interface PhoneInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string
  onChange: (phone: string) => void
}

export function PhoneInput({ onChange, ...rest }: PhoneInputProps) {
  return (
    <TextInput
      fullWidth
      type="tel"
      autoComplete="tel"
      {...rest}
      onChange={(event) => onChange(digitsOf(event.target.value, PHONE_DIGITS))}
    />
  )
}

interface CodeInputProps extends PhoneInputProps {
  sendLabel: string
  secondsLeft: number
  onSend: () => void
  sendTestId?: string
}

/** The field for a code that came by SMS, beside the button that sends one. */
export function CodeInput({ onChange, sendLabel, secondsLeft, onSend, sendTestId, ...rest }: CodeInputProps) {
  const input = useRef<HTMLInputElement>(null)
  const waiting = secondsLeft > 0
  // The button is disabled from now on, and the code is what comes next.
  useEffect(() => {
    if (waiting) input.current?.focus()
  }, [waiting])
  return (
    <div className="code-input">
      <TextInput
        ref={input}
        fullWidth
        inputMode="numeric"
        autoComplete="one-time-code"
        {...rest}
        onChange={(event) => onChange(digitsOf(event.target.value, CODE_DIGITS))}
      />
      <Button variant="secondary" className="num" disabled={waiting} data-testid={sendTestId} onClick={onSend}>
        {waiting ? `${secondsLeft}s` : sendLabel}
      </Button>
    </div>
  )
}
