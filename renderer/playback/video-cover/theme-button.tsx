import type { ButtonProps } from '../../ui/kit/button'
import { toCssLength } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'

export interface ThemeButtonProps extends Omit<ButtonProps, 'variant' | 'size' | 'busy'> {
  variant?: 'primary' | 'secondary'
  /** "overlay" is for buttons that lie on a picture. */
  size?: 'md' | 'overlay'
}

export function ThemeButton({
  variant = 'primary',
  size = 'md',
  fontSize,
  fontWeight = 400,
  className,
  style,
  type = 'button',
  ...rest
}: ThemeButtonProps) {
  return (
    <button
      {...rest}
      type={type}
      className={classNames('theme-btn', `theme-btn--${variant}`, `theme-btn--${size}`, className)}
      style={{ fontWeight, ...style, ...(fontSize !== undefined && { fontSize: toCssLength(fontSize) }) }}
    />
  )
}
