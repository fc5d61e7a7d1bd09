/*
 * Shows the confirmation that fits the kind of question: removing a material, deleting a shot or
 * resetting the script. The parent owns the question and the busy state; this component only picks
 * the texts and reports the answer.
 */
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import './row-question.css'

export type RowQuestionKind =
  | { kind: 'material'; shotId: string; materialId: string; name: string }
  | { kind: 'shot'; shot: TaskShot }
  | { kind: 'script' }

interface RowQuestionProps {
  question: RowQuestionKind
  busy: boolean
  onClose: () => void
  onConfirm: (question: RowQuestionKind) => void
}

/** Asked before something of a row is lost. */
export function RowQuestion({ question, busy, onClose, onConfirm }: RowQuestionProps) {
  const { t } = useI18n()
  const close = () => {
    // While the confirmed action is running, closing is ignored, so the dialog stays until the
    // parent takes it away.
    if (!busy) onClose()
  }
  // The question is handed back on confirming, so one handler of the parent can serve all kinds.
  const shared = { width: '420px', busy, onClose: close, onConfirm: () => onConfirm(question) }
  if (question.kind === 'material') {
    // An empty name gets the generic text instead of a sentence with a gap.
    const { name } = question
    return (
      <ConfirmDialog {...shared} title={t('easyMix.dialog.deleteAsset.title')} confirmLabel={t('common.delete')}>
        {name ? t('easyMix.dialog.deleteAsset.body', { name }) : t('easyMix.dialog.deleteAsset.bodyGeneric')}
      </ConfirmDialog>
    )
  }
  if (question.kind === 'shot')
    return (
      <ConfirmDialog
        {...shared}
        danger
        title={t('easyMix.dialog.deleteShot.title')}
        confirmLabel={t(busy ? 'easyMix.dialog.deleteShot.deleting' : 'easyMix.dialog.deleteShot.confirm')}
      >
        {t('easyMix.dialog.deleteShot.body', { name: t('batchRewrite.shotIndex', { index: question.shot.sort }) })}
        <small className="easy-mix-row-question__note">{t('easyMix.dialog.deleteShot.cost')}</small>
      </ConfirmDialog>
    )
  // Reached by whatever kind is left, today only the script. A new kind needs its own branch
  // above, or it would show this text.
  return (
    <ConfirmDialog
      {...shared}
      danger
      title={t('easyMix.dialog.resetScript.title')}
      confirmLabel={t(busy ? 'easyMix.dialog.resetScript.confirming' : 'easyMix.dialog.resetScript.confirm')}
    >
      {t('easyMix.dialog.resetScript.body')}
      <small className="easy-mix-row-question__note">{t('easyMix.dialog.resetScript.hint')}</small>
    </ConfirmDialog>
  )
}
