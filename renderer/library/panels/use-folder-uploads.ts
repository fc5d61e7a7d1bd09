import { useRef } from 'react'
import { formatAppErrorMessage } from '../../../common/errors'
import type { UploadRequest } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import type { I18nKey } from '../../i18n/translate'
import { useTaskCenter } from '../../task-center/task-center-provider'
import { useFolderFileDrop } from '../../task-center/use-folder-file-drop'
import { useToast } from '../../ui/toast/toast'

export interface FolderUploadOptions {
  folderId: number
  /** Which files the folder takes. */
  files: Pick<UploadRequest, 'uploadType' | 'videoOnly' | 'audioOnly'>
  disabled: boolean
  /** Said when nothing of what was chosen or dropped could be taken. */
  nothingKey: I18nKey
  onUploaded: () => void
}

/** Brings files into the open folder, from the system's picker or dropped from the desktop. */
export function useFolderUploads({ folderId, files, disabled, nothingKey, onUploaded }: FolderUploadOptions) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const { startVideoUpload } = useTaskCenter()
  const picking = useRef(false)

  const start = async (request: Partial<UploadRequest>) => {
    try {
      const started = await startVideoUpload({ ...files, parentId: folderId, ...request }, { silent: true })
      if (started.cancelled) return
      if (!started.taskIds.length) toast(t(nothingKey))
      else onUploaded()
    } catch (failure) {
      toastError(t('mixCloud.toast.uploadFailed', { message: formatAppErrorMessage(failure) }))
    }
  }
  const pick = async (pickMode: 'files' | 'folder') => {
    if (!(folderId > 0)) return toast(t('mixCloud.toast.pickCatalogFirst'))
    if (picking.current) return toast(t('mixCloud.toast.openingPicker'))
    picking.current = true
    await start({ pickMode })
    picking.current = false
  }
  const fileDrop = useFolderFileDrop({
    currentFolderId: folderId,
    disabled: disabled || !(folderId > 0),
    onDropPaths: (paths, parentId) => void start({ paths, parentId }),
  })
  return { pickFiles: () => void pick('files'), pickFolders: () => void pick('folder'), fileDrop }
}
