import type { KeyboardEvent, ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { Modal } from '../../ui/kit/modal'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import './question.css'

export interface QuestionProps {
  title: string
  children: ReactNode
  confirmLabel: string
  cancelLabel?: string
  /** While the answer is carried out the question stays. */
  busy?: boolean
  width?: string
  onClose: () => void
  onConfirm: () => void
  confirmTestId?: string
  'data-testid'?: string
}

/** A question above this page. Draw it only while it is asked. */
export function Question({ title, children, confirmLabel, cancelLabel, busy = false, ...rest }: QuestionProps) {
  const { t } = useI18n()
  const confirm = useOpeningFocus<HTMLButtonElement>()
  const close = () => {
    if (!busy) rest.onClose()
  }
  const closeByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    close()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: catches the keys of the dialog, which lies outside the page
    <div className="easy-mix-question" onKeyDown={closeByKey}>
      <Modal
        open
        width={rest.width ?? '420px'}
        title={title}
        onClose={close}
        footer={
          <>
            <Button variant="secondary" disabled={busy} onClick={close}>
              {cancelLabel ?? t('common.cancel')}
            </Button>
            <Button ref={confirm} busy={busy} disabled={busy} data-testid={rest.confirmTestId} onClick={rest.onConfirm}>
              {confirmLabel}
            </Button>
          </>
        }
      >
        <div data-testid={rest['data-testid']}>{children}</div>
      </Modal>
    </div>
  )
}
