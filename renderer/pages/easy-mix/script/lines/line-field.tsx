import { type ComponentProps, useState } from 'react'

interface LineFieldProps extends Omit<ComponentProps<'textarea'>, 'onChange' | 'value'> {
  value: string
  onChange: (text: string) => void
}

/** Grows with its text. The letters of an input method count once they have become characters. */
export function LineField({ value, onChange, ...rest }: LineFieldProps) {
  const [composed, setComposed] = useState<string>()
  return (
    <textarea
      {...rest}
      rows={1}
      spellCheck={false}
      value={composed ?? value}
      onChange={({ target, nativeEvent }) => {
        if ((nativeEvent as InputEvent).isComposing) setComposed(target.value)
        else onChange(target.value)
      }}
      onCompositionEnd={({ currentTarget }) => {
        setComposed(undefined)
        onChange(currentTarget.value)
      }}
    />
  )
}
