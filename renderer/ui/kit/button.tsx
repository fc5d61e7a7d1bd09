import type { ComponentProps } from 'react'
import { classNames } from './class-names'
import { DotsSpinner } from './dots-spinner'

export const BUTTON_VARIANT_CLASSES = {
  primary: 'wb-btn-primary',
  secondary: 'wb-btn-default',
  soft: 'wb-btn-soft',
  ghost: '',
  danger: 'wb-btn-danger',
}
export const BUTTON_SIZE_CLASSES = { sm: 'wb-btn--sm', md: 'wb-btn--md', lg: 'wb-btn--lg' }

export interface ButtonProps extends ComponentProps<'button'> {
  variant?: keyof typeof BUTTON_VARIANT_CLASSES
  size?: keyof typeof BUTTON_SIZE_CLASSES
  fontSize?: number | string
  fontWeight?: number | string
  /** Shows the spinner before the text. A second click stays the caller's to refuse. */
  busy?: boolean
}

export const toCssLength = (length: number | string) => (typeof length === 'number' ? `${length}px` : length)

export function Button({
  variant = 'primary',
  size = 'md',
  fontSize,
  fontWeight = 400,
  busy = false,
  className,
  style,
  type = 'button',
  children,
  ...rest
}: ButtonProps) {
  return (
    <button
      {...rest}
      type={type}
      className={classNames(
        'wb-btn',
        BUTTON_VARIANT_CLASSES[variant],
        BUTTON_SIZE_CLASSES[size],
        busy && 'is-busy',
        className,
      )}
      style={{ fontWeight, ...style, ...(fontSize !== undefined && { fontSize: toCssLength(fontSize) }) }}
      aria-busy={busy || undefined}
    >
      {busy && <DotsSpinner />}
      {children}
    </button>
  )
}

export interface IconButtonProps extends ComponentProps<'button'> {
  /** The accessible name, and the tip beside the pointer. */
  label: string
  /** Given for a button that stays pressed. */
  pressed?: boolean
}

export function IconButton({ label, pressed, className, type = 'button', ...rest }: IconButtonProps) {
  return (
    <button
      aria-label={label}
      data-instant-tip={label}
      aria-pressed={pressed}
      {...rest}
      type={type}
      className={classNames('ib', className)}
    />
  )
}
