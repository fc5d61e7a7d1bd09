import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../../../i18n/locale'
import { Button, IconButton } from '../../../../ui/kit/button'
import { Field } from '../../../../ui/kit/field'
import { useEscape } from '../../../../ui/kit/use-escape'
import './sheet.css'

export interface SheetActions {
  /** The table of shots is being rewritten. */
  disabled: boolean
  onClose: () => void
  onWriteFreely: () => void
  /** What it asks for is under way in the chat. */
  onStarted: () => void
}

interface SheetProps extends Omit<SheetActions, 'onStarted'> {
  title: string
  hint: string
  closeLabel: string
  submitLabel: string
  onSubmit: () => void
  children: ReactNode
}

/** A form in place of the chat. */
export function Sheet({ title, hint, closeLabel, submitLabel, disabled, onClose, onWriteFreely, ...rest }: SheetProps) {
  const { t } = useI18n()
  useEscape(onClose)
  return (
    <form
      className="script-sheet"
      aria-label={title}
      onSubmit={(event) => {
        event.preventDefault()
        if (!disabled) rest.onSubmit()
      }}
    >
      <header className="script-sheet__head">
        <div>
          <h3>{title}</h3>
          <p>{hint}</p>
        </div>
        <IconButton label={closeLabel} onClick={onClose}>
          <X className="i" />
        </IconButton>
      </header>
      <div className="script-sheet__body scroll">{rest.children}</div>
      <footer className="script-sheet__foot">
        <Button variant="ghost" size="sm" onClick={onWriteFreely}>
          {t('scriptAssistant.freeMode')}
        </Button>
        <Button type="submit" disabled={disabled}>
          {submitLabel}
        </Button>
      </footer>
    </form>
  )
}

interface SheetFieldProps {
  label: string
  required?: boolean
  /** Of how many characters how many are used. */
  used?: readonly [length: number, most: number]
  error?: string
  children: ReactNode
}

export function SheetField({ label, used, ...field }: SheetFieldProps) {
  return (
    <Field
      {...field}
      className="script-sheet__field"
      label={
        <>
          {label}
          {used && (
            <small className="num" aria-hidden="true">
              {used.join(' / ')}
            </small>
          )}
        </>
      }
    />
  )
}
