import { X } from 'lucide-react'
import { type ComponentProps, type ReactNode, useEffect, useId, useRef } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { useEscape } from '../../ui/kit/use-escape'
import './dialog-frame.css'

export interface DialogFrameProps extends Omit<ComponentProps<'div'>, 'title'> {
  title: ReactNode
  subtitle?: ReactNode
  /** Without it nothing but its own buttons ends the dialog. */
  onClose?: () => void
  closeOnBackdropClick?: boolean
  busy?: boolean
}

/** A dialog of the account pages. It takes the focus, to its first field if it has one, and gives it back. */
export function DialogFrame(props: DialogFrameProps) {
  const { title, subtitle, onClose, closeOnBackdropClick = true, busy = false, className, children, ...rest } = props
  const { t } = useI18n()
  const id = useId()
  const panel = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const focused = document.activeElement
    return () => {
      if (focused instanceof HTMLElement) focused.focus()
    }
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: a button that was disabled for the time of a change has lost the focus
  useEffect(() => {
    const { current } = panel
    if (current?.contains(document.activeElement)) return
    const field = current?.querySelector<HTMLInputElement>('input:enabled')
    if (!field) return current?.focus()
    field.focus()
    field.select()
  }, [busy])
  // Taken even where it closes nothing, or it would close what lies below.
  useEscape(() => onClose?.())
  return (
    <div {...rest} className={classNames('ui-modal', className)}>
      <div className="ui-modal__backdrop" aria-hidden="true" onClick={closeOnBackdropClick ? onClose : undefined} />
      <div
        ref={panel}
        role="dialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={subtitle ? `${id}-subtitle` : undefined}
        tabIndex={-1}
        className="ui-modal__panel ui-modal__panel--rounded account-dialog"
      >
        <header>
          <h2 id={`${id}-title`}>{title}</h2>
          {subtitle && <p id={`${id}-subtitle`}>{subtitle}</p>}
          {onClose && (
            <button
              type="button"
              className="ui-modal__close"
              aria-label={t('common.close')}
              data-testid="team-dialog-close"
              onClick={onClose}
            >
              <X className="i i-18" />
            </button>
          )}
        </header>
        {children}
      </div>
    </div>
  )
}
