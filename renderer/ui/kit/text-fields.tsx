import { Search } from 'lucide-react'
import type { ComponentProps, KeyboardEvent, ReactNode } from 'react'
import { classNames } from './class-names'
import { useFieldLinks } from './field'

export interface TextInputProps extends ComponentProps<'input'> {
  fullWidth?: boolean
  /** Enter, but for the one that ends the choice of Chinese characters. */
  onEnter?: () => void
}

export function TextInput({ fullWidth = false, onEnter, onKeyDown, className, ...rest }: TextInputProps) {
  const answerByKey = (event: KeyboardEvent<HTMLInputElement>) => {
    onKeyDown?.(event)
    if (!onEnter || event.key !== 'Enter' || event.nativeEvent.isComposing) return
    // When that closes a dialog, the button that gets the focus back would be pressed by the same key.
    event.preventDefault()
    onEnter()
  }
  return (
    <input
      {...useFieldLinks()}
      {...rest}
      onKeyDown={answerByKey}
      className={classNames('wb-input', fullWidth && 'w-full', className)}
    />
  )
}

export function TextArea({ rows = 3, className, ...rest }: ComponentProps<'textarea'>) {
  return <textarea {...useFieldLinks()} {...rest} rows={rows} className={classNames('ui-textarea', className)} />
}

export interface SearchFieldProps extends ComponentProps<'input'> {
  /** Stands behind the input, for example a button that clears it. */
  end?: ReactNode
}

/** `className` and `style` go to the box around icon and input, everything else to the input. */
export function SearchField({ className, style, end, ...rest }: SearchFieldProps) {
  return (
    <label className={classNames('wb-field', className)} style={style}>
      <Search className="i i-14" />
      <input type="text" {...rest} />
      {end}
    </label>
  )
}
