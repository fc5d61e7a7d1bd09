import { type ComponentProps, type ReactNode, useEffect, useId, useRef } from 'react'
import { classNames } from './class-names'

export interface CheckboxProps extends Omit<ComponentProps<'input'>, 'checked' | 'onChange' | 'type'> {
  checked: boolean | 'mixed'
  onCheckedChange: (checked: boolean) => void
  /** Text behind the box. Without it give an `aria-label`. */
  children?: ReactNode
}

export function Checkbox({ checked, onCheckedChange, className, children, ...rest }: CheckboxProps) {
  const box = useRef<HTMLInputElement>(null)
  const ownId = useId()
  const id = rest.id ?? ownId
  useEffect(() => {
    if (box.current) box.current.indeterminate = checked === 'mixed'
  }, [checked])
  const input = (
    <input
      {...rest}
      id={id}
      ref={box}
      type="checkbox"
      className={classNames('check', className)}
      checked={checked === true}
      onChange={(event) => onCheckedChange(event.target.checked)}
    />
  )
  if (children === undefined) return input
  return (
    <label className="opt" htmlFor={id}>
      {input}
      {children}
    </label>
  )
}

export interface ToggleSwitchProps {
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
  label: string
  id?: string
  className?: string
}

export function ToggleSwitch({ checked, onChange, disabled, label, id, className }: ToggleSwitchProps) {
  return (
    <button
      type="button"
      role="switch"
      className={classNames('toggle', className)}
      id={id}
      aria-checked={checked}
      aria-label={label}
      disabled={disabled}
      onClick={() => onChange(!checked)}
    />
  )
}
