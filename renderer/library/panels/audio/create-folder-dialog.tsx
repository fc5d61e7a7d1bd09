import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { NameDialog } from '../../dialogs/name-dialog'
import { AUDIO_UPLOAD_TYPE } from './audio-items'

export interface CreateFolderDialogProps {
  parentId: number
  onClose: () => void
  onCreated: () => void
}

export function CreateFolderDialog({ parentId, onClose, onCreated }: CreateFolderDialogProps) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const [busy, setBusy] = useState(false)
  const create = async (typed: string) => {
    const name = typed.trim()
    if (busy) return
    if (!name) return toast(t('mixCloud.toast.enterFolderName'))
    setBusy(true)
    try {
      const answer = await window.cloud.createFolders({ items: [{ uploadType: AUDIO_UPLOAD_TYPE, parentId, name }] })
      if (!answer.ok) throw new Error(answer.error || t('mixAudio.createFailed'))
      toast(t('mixCloud.toast.folderCreated'), { tone: 'success' })
      onClose()
      onCreated()
    } catch (failure) {
      toastError(failure)
    } finally {
      setBusy(false)
    }
  }
  return (
    <NameDialog
      appearance="dark"
      title={t('mixCloud.dialog.createFolder.title')}
      placeholder={t('mixCloud.dialog.createFolder.placeholder')}
      confirmLabel={t('mixCloud.dialog.createFolder.confirm')}
      inputTestId="mix-audio-create-folder-modal"
      busy={busy}
      onClose={onClose}
      onConfirm={(name) => void create(name)}
    />
  )
}
