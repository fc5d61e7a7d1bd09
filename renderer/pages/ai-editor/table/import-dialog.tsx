/*
 * Asks whether imported texts replace the present ones or join them. The dialog keeps no state: it
 * reports "append" or "overwrite" through `onChoose`, while Cancel, Escape and the modal's own
 * closing all end in `onClose`. Neither closes it by itself, so the caller has to stop drawing it.
 */
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { Modal } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import type { ImportMode } from './reply-shots'

interface ImportDialogProps {
  onChoose: (mode: ImportMode) => void
  onClose: () => void
}

/** Asks what becomes of the texts that are there already. */
export function ImportDialog({ onChoose, onClose }: ImportDialogProps) {
  const { t } = useI18n()
  // Points at the button that keeps both texts, so the opening focus is not on the one that
  // overwrites.
  const quietChoice = useOpeningFocus<HTMLButtonElement>()
  useEscape(onClose)
  return (
    <Modal
      open
      width="420px"
      title={t('aiEditor.importTitle')}
      onClose={onClose}
      footer={
        <>
          <Button variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button ref={quietChoice} variant="secondary" onClick={() => onChoose('append')}>
            {t('aiEditor.keepBoth')}
          </Button>
          <Button onClick={() => onChoose('overwrite')}>{t('aiEditor.overwrite')}</Button>
        </>
      }
    >
      {t('aiEditor.importBody')}
    </Modal>
  )
}
