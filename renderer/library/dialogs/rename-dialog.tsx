import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { baseNameForRename, fileExtension, joinFileName, stripExtension } from '../../ui/file-names'
import type { Appearance } from '../../ui/kit/modal'
import { useToast } from '../../ui/toast/toast'
import { NameDialog } from './name-dialog'

export type RenamedItem = Pick<CloudItem, 'name' | 'folder' | 'extension'>

export interface RenameDialogProps {
  item: RenamedItem
  busy: boolean
  appearance?: Appearance
  onClose: () => void
  onConfirm: (newName: string) => void
}

/** A file keeps its extension, whatever is typed. */
export function RenameDialog({ item, onConfirm, ...frame }: RenameDialogProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const extension = fileExtension(item.name) || (item.extension ?? '').replace(/^\./, '')
  const confirm = (typed: string) => {
    // Without a name the ending alone would become one.
    const base = item.folder || !typed.trim() ? typed.trim() : baseNameForRename(typed, extension)
    if (!base) toast(t('mixCloud.toast.enterName'))
    else if (/[/\\]/.test(base)) toast(t('mixCloud.toast.invalidNameChars'))
    else onConfirm(item.folder ? base : joinFileName(base, extension))
  }
  return (
    <NameDialog
      {...frame}
      title={t('mixCloud.dialog.rename.title')}
      placeholder={t(item.folder ? 'mixCloud.dialog.createFolder.placeholder' : 'mixCloud.dialog.rename.placeholder')}
      confirmLabel={t('mixCloud.dialog.rename.save')}
      initialName={item.folder ? item.name : stripExtension(item.name, extension)}
      file={item.folder ? undefined : { extension }}
      onConfirm={confirm}
    />
  )
}
