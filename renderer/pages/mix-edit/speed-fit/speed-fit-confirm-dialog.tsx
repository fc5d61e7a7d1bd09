/*
 * Asks how hidden clips are to be treated before speeds are fitted, and leaves the work to its
 * caller. Each of the two answers and the cancelling has its own callback. None of them closes the
 * dialog here: it goes when the caller turns `open` to false.
 */
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { QuestionDialog } from '../dialogs/question-dialog'

interface SpeedFitConfirmDialogProps {
  open: boolean
  onCancel: () => void
  onIncludeHidden: () => void
  onKeepOriginal: () => void
}

export function SpeedFitConfirmDialog({ open, onCancel, onIncludeHidden, onKeepOriginal }: SpeedFitConfirmDialogProps) {
  const { t } = useI18n()
  if (!open) return null
  return (
    <QuestionDialog
      title={t('speedFit.title')}
      onCancel={onCancel}
      data-testid="mix-speed-fit-confirm"
      answers={
        <>
          <Button variant="secondary" data-testid="mix-speed-fit-confirm-include" onClick={onIncludeHidden}>
            {t('speedFit.include')}
          </Button>
          <Button data-testid="mix-speed-fit-confirm-original" onClick={onKeepOriginal}>
            {t('speedFit.keep')}
          </Button>
        </>
      }
    >
      {t('speedFit.question')}
    </QuestionDialog>
  )
}
