/*
 * Frames the questions about a work with a title, a cancel button and a confirm button, around
 * content that the caller gives. It never closes by itself: confirming merely calls `onConfirm`,
 * and the caller removes the dialog once the change is done.
 */
import type { ReactNode, Ref } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'

interface WorkDialogProps {
  title: string
  confirmLabel: string
  danger?: boolean
  /** The change is on its way, and the dialog waits for it. */
  busy: boolean
  cancelRef?: Ref<HTMLButtonElement>
  onClose: () => void
  onConfirm: () => void
  children: ReactNode
}

/** What asks before a work is changed. */
export function WorkDialog({ title, confirmLabel, danger = false, busy, cancelRef, ...dialog }: WorkDialogProps) {
  const { t } = useI18n()
  // Cancel, Escape and the modal share this, so none of them can end the dialog while a change is
  // under way.
  const close = () => !busy && dialog.onClose()
  useEscape(close)
  const footer = (
    <>
      <Button ref={cancelRef} variant="secondary" disabled={busy} onClick={close}>
        {t('common.cancel')}
      </Button>
      <Button variant={danger ? 'danger' : 'primary'} disabled={busy} busy={busy} onClick={dialog.onConfirm}>
        {confirmLabel}
      </Button>
    </>
  )
  return (
    <Modal open title={title} width="400px" closable={!busy} onClose={close} footer={footer}>
      {dialog.children}
    </Modal>
  )
}
