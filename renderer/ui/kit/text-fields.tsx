import { Search } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { classNames } from './class-names'
import { useFieldLinks } from './field'

export interface TextInputProps extends ComponentProps<'input'> {
  fullWidth?: boolean
}

export function TextInput({ fullWidth = false, className, ...rest }: TextInputProps) {
  return <input {...useFieldLinks()} {...rest} className={classNames('wb-input', fullWidth && 'w-full', className)} />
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
