import { CircleAlert } from 'lucide-react'
import { createContext, type ReactNode, useContext, useId } from 'react'
import { classNames } from './class-names'

interface FieldLinks {
  id: string
  'aria-describedby'?: string
  'aria-invalid'?: boolean
}

const FieldContext = createContext<FieldLinks | undefined>(undefined)

/** What ties a control to the label, note and error of the field around it. */
export const useFieldLinks = () => useContext(FieldContext)

export interface FieldProps {
  label?: ReactNode
  required?: boolean
  note?: ReactNode
  error?: ReactNode
  className?: string
  /** One control of the kit. */
  children: ReactNode
}

export function Field({ label, required = false, note, error, className, children }: FieldProps) {
  const id = useId()
  const hint = error || note
  const links: FieldLinks = {
    id,
    'aria-describedby': hint ? `${id}-hint` : undefined,
    'aria-invalid': error ? true : undefined,
  }
  return (
    <div className={classNames('field', className)}>
      {label !== undefined && (
        <label className="field__label" htmlFor={id}>
          {required && <i aria-hidden="true">*</i>}
          {label}
        </label>
      )}
      <FieldContext value={links}>{children}</FieldContext>
      {hint && (
        <span id={`${id}-hint`} className={error ? 'field__error' : 'field__note'}>
          {error && <CircleAlert className="i i-14" />}
          {hint}
        </span>
      )}
    </div>
  )
}
