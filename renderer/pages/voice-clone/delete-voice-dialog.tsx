import { useState } from 'react'
import { extractErrorText, toUserFacingErrorMessage } from '../../../common/errors'
import type { UserVoice } from '../../../common/records/voice'
import { useI18n } from '../../i18n/locale'
import { ConfirmDialog } from '../../library/dialogs/confirm-dialog'
import { useToast } from '../../ui/toast/toast'
import { removeUserVoice } from '../../voice/user-voices'

interface DeleteVoiceDialogProps {
  voice: UserVoice
  onClose: () => void
  onDeleted: () => void
}

export function DeleteVoiceDialog({ voice, onClose, onDeleted }: DeleteVoiceDialogProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [isBusy, setBusy] = useState(false)
  const remove = async () => {
    setBusy(true)
    try {
      await removeUserVoice(voice.id)
      toast(t('voiceClonePage.deleteSuccess'), { tone: 'success' })
      onDeleted()
    } catch (failure) {
      const reason = toUserFacingErrorMessage(extractErrorText(failure), t('voiceClonePage.deleteFailed'))
      toast(reason, { tone: 'error' })
    }
    onClose()
  }
  return (
    <ConfirmDialog
      danger
      busy={isBusy}
      title={t('voiceClonePage.delete')}
      confirmLabel={t('voiceClonePage.delete')}
      onClose={onClose}
      onConfirm={() => void remove()}
    >
      {t('voiceClonePage.deleteConfirm', { name: voice.name })}
    </ConfirmDialog>
  )
}
