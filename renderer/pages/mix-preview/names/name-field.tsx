/*
 * A controlled text field that cuts each input to the longest allowed name before reporting it,
 * and shows the length beside it. The count is in UTF-16 units, as the limit is, so an emoji may
 * take two or more.
 */
import type { ComponentProps } from 'react'
import { TextInput } from '../../../ui/kit/text-fields'
import { limitVariantName, VARIANT_NAME_MAX } from './variant-names'

interface NameFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string
  onValueChange: (name: string) => void
}

/** Says how much of the longest name is used. */
export const NameField = ({ value, onValueChange, ...rest }: NameFieldProps) => (
  <span className="name-field">
    <TextInput
      {...rest}
      fullWidth
      value={value}
      onChange={(event) => onValueChange(limitVariantName(event.target.value))}
    />
    <span className="num" aria-hidden="true">
      {value.length}/{VARIANT_NAME_MAX}
    </span>
  </span>
)
