import { X } from 'lucide-react'
import { type ReactNode, useEffect, useId, useRef } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from './button'
import { classNames } from './class-names'
import { PageOverlayPortal } from './page-overlay'

export type Appearance = 'light' | 'dark'

export interface ModalProps {
  open: boolean
  title?: ReactNode
  children?: ReactNode
  onClose?: () => void
  /** Stands before the closing cross. */
  headerEnd?: ReactNode
  /** Left out only when the property is missing; null draws an empty bar. */
  footer?: ReactNode
  width?: string
  appearance?: Appearance
  /** Takes the place of the panel's usual rounding. */
  panelClassName?: string
  className?: string
  hideHeader?: boolean
  closable?: boolean
  closeOnBackdrop?: boolean
  testId?: string
  closeTestId?: string
}

/**
 * Covers its own page only: no focus trap, since one on a hidden page would hold the whole window. Dialogs that promise
 * Escape handle it themselves, and those with a field take the focus there.
 */
export function Modal({ open, ...dialog }: ModalProps) {
  if (!open) return null
  return (
    <PageOverlayPortal>
      <OpenModal {...dialog} />
    </PageOverlayPortal>
  )
}

/** The focus comes in, unless something inside has taken it, and goes back where it was. */
function usePanelFocus() {
  const panel = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const before = document.activeElement
    if (panel.current?.contains(before)) return
    panel.current?.focus({ preventScroll: true })
    return () => {
      if (before instanceof HTMLElement) before.focus()
    }
  }, [])
  return panel
}

function OpenModal({
  title,
  headerEnd,
  children,
  onClose,
  footer,
  width = '480px',
  appearance = 'light',
  panelClassName = 'ui-modal__panel--rounded',
  className,
  hideHeader = false,
  closable = true,
  closeOnBackdrop = true,
  testId,
  closeTestId,
}: Omit<ModalProps, 'open'>) {
  const { t } = useI18n()
  const titleId = useId()
  const panel = usePanelFocus()
  const name = hideHeader
    ? { 'aria-label': typeof title === 'string' ? title : undefined }
    : { 'aria-labelledby': titleId }
  return (
    <div className={classNames('ui-modal', appearance === 'dark' && 'ui-modal--dark', className)} data-testid={testId}>
      <div
        className="ui-modal__backdrop"
        aria-hidden="true"
        onClick={closable && closeOnBackdrop ? onClose : undefined}
      />
      <div
        {...name}
        ref={panel}
        tabIndex={-1}
        role="dialog"
        aria-modal="true"
        className={classNames('ui-modal__panel', panelClassName)}
        style={{ maxWidth: width }}
      >
        {!hideHeader && (
          <header className="ui-modal__header">
            <h2 className="ui-modal__title" id={titleId}>
              {title}
            </h2>
            {headerEnd}
            {closable ? (
              <button
                type="button"
                className="ui-modal__close"
                aria-label={t('common.close')}
                data-testid={closeTestId}
                onClick={onClose}
              >
                <X className="i i-18" />
              </button>
            ) : (
              <span className="ui-modal__close" />
            )}
          </header>
        )}
        <div className="ui-modal__body scroll">{children}</div>
        {footer !== undefined && <footer className="ui-modal__footer">{footer}</footer>}
      </div>
    </div>
  )
}

export interface ModalFooterProps {
  onCancel?: () => void
  onConfirm?: () => void
  confirmLabel?: ReactNode
  cancelLabel?: ReactNode
  confirmDisabled?: boolean
  /** Something is lost for good. */
  danger?: boolean
  appearance?: Appearance
}

export function ModalFooter({
  onCancel,
  onConfirm,
  confirmLabel,
  cancelLabel,
  confirmDisabled,
  danger = false,
  appearance = 'light',
}: ModalFooterProps) {
  const { t } = useI18n()
  return (
    <div className="ui-modal__actions">
      <Button
        variant="secondary"
        className={appearance === 'dark' ? 'ui-modal__btn-secondary' : undefined}
        onClick={onCancel}
      >
        {cancelLabel ?? t('common.cancel')}
      </Button>
      <Button variant={danger ? 'danger' : 'primary'} disabled={confirmDisabled} onClick={onConfirm}>
        {confirmLabel ?? t('common.confirm')}
      </Button>
    </div>
  )
}
