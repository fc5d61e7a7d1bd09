import { useI18n } from '../../../i18n/locale'
import type { VoiceImportMode } from '../../../model/commands/voice-import'
import { Button } from '../../../ui/kit/button'
import { QuestionDialog } from '../dialogs/question-dialog'

interface ScriptImportModeDialogProps {
  open: boolean
  busy: boolean
  onClose: () => void
  onConfirm: (mode: VoiceImportMode) => void
}

/** Whether new voice tracks take the place of those that are there. */
export function ScriptImportModeDialog({ open, busy, onClose, onConfirm }: ScriptImportModeDialogProps) {
  const { t } = useI18n()
  if (!open) return null
  return (
    <QuestionDialog
      title={t('voiceImport.title')}
      onCancel={busy ? () => {} : onClose}
      answers={
        <>
          <Button variant="secondary" disabled={busy} onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button
            variant="danger"
            disabled={busy}
            data-testid="script-import-overwrite"
            onClick={() => onConfirm('overwrite')}
          >
            {t('voiceImport.overwrite')}
          </Button>
          <Button disabled={busy} data-testid="script-import-append" onClick={() => onConfirm('append')}>
            {t('voiceImport.append')}
          </Button>
        </>
      }
    >
      {t('voiceImport.question')}
    </QuestionDialog>
  )
}
