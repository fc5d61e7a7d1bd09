import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { NameDialog } from '../../dialogs/name-dialog'
import { useCloudRequest } from '../../dialogs/use-cloud-request'
import { AUDIO_UPLOAD_TYPE } from './audio-items'

export interface CreateFolderDialogProps {
  parentId: number
  onClose: () => void
  onCreated: () => void
}

export function CreateFolderDialog({ parentId, onClose, onCreated }: CreateFolderDialogProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { busy, ask } = useCloudRequest()
  const create = async (typed: string) => {
    const name = typed.trim()
    if (!name) return toast(t('mixCloud.toast.enterFolderName'))
    const items = [{ uploadType: AUDIO_UPLOAD_TYPE, parentId, name }]
    if (!(await ask(() => window.cloud.createFolders({ items })))) return
    toast(t('mixCloud.toast.folderCreated'), { tone: 'success' })
    onClose()
    onCreated()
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
