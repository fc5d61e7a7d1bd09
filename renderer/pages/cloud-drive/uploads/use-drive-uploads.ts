import { useRef } from 'react'
import { formatAppErrorMessage } from '../../../../common/errors'
import type { UploadRequest } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { useTaskCenter } from '../../../task-center/task-center-provider'
import { useToast } from '../../../ui/toast/toast'
import type { CloudDrive } from '../document/cloud-drive'
import { type DriveSpace, spaceOf } from '../document/cloud-tree'

/** Files chosen already, or the system's dialog that chooses them. */
export type UploadSource = Pick<UploadRequest, 'paths' | 'pickMode'>

type UploadTarget = Pick<UploadRequest, 'uploadType' | 'parentId' | 'parentIdByType'>

/** Brings files and folders into the drive. What goes nowhere in particular is sorted into the shared project. */
export function useDriveUploads(drive: CloudDrive) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const { startVideoUpload } = useTaskCenter()
  const picking = useRef(false)

  const sharedTarget = async (): Promise<UploadTarget | undefined> => {
    // Who clicks as soon as the page is there is quicker than its folders.
    if (!drive.folders.state.tree.length) await drive.folders.loaded
    const { tree } = drive.folders.state
    const projectId = (tree.find(({ shared }) => shared) ?? tree[0])?.projectId
    const answer = projectId ? await window.cloud.materialProjectRoots({ projectId }) : undefined
    if (answer?.ok) {
      const { videoFolderId, musicFolderId, imageFolderId } = answer.data
      const parentIdByType = { 1: videoFolderId, 4: musicFolderId, 6: imageFolderId }
      return { uploadType: 1, parentId: videoFolderId, parentIdByType }
    }
    if (answer) toastError(answer.error)
    else toast(t('mixCloud.toast.uploadTargetUnavailable'))
    return undefined
  }

  /** Where the row of a folder stands for several spaces, each file goes into its own. */
  const folderTarget = (folderId: number): UploadTarget => {
    const row = drive.folders.pathTo(folderId).at(-1)
    const card = drive.listing.state.items.find(({ id }) => id === folderId)
    const uploadType: DriveSpace = spaceOf(card?.uploadType ?? row?.uploadType ?? drive.place?.uploadType)
    const spaces = Object.keys(row?.folderIds ?? {}).length
    return { uploadType, parentId: folderId, ...(spaces > 1 && { parentIdByType: row?.folderIds }) }
  }

  const start = async (source: UploadSource, folderId: number) => {
    const target = folderId > 0 ? folderTarget(folderId) : await sharedTarget()
    if (!target) return
    const { cancelled, taskIds } = await startVideoUpload({ ...target, ...source, mixedMedia: true }, { silent: true })
    if (cancelled) return
    if (!taskIds.length) return toast(t('mixCloud.toast.noMediaToUpload'))
    if (folderId <= 0) toast(t('mixCloud.toast.sharedUploadStarted', { count: taskIds.length }))
    await Promise.all([drive.refreshEntries(), source.pickMode !== 'files' && drive.folders.reload()])
  }

  /** Into the folder, or sorted into the shared project when it is 0. */
  const upload = async (source: UploadSource, folderId = drive.place?.folderId ?? 0) => {
    if (drive.state.recycleMode) return
    // Without any path the system's dialog would open. A pasted picture, say, is no file yet.
    if (source.paths?.length === 0) return toast(t('mixCloud.toast.noMediaToUpload'))
    const picks = source.pickMode !== undefined
    if (picks && picking.current) return toast(t('mixCloud.toast.openingPicker'))
    if (picks) picking.current = true
    try {
      await start(source, folderId)
    } catch (failure) {
      toastError(t('mixCloud.toast.uploadFailed', { message: formatAppErrorMessage(failure) }))
    } finally {
      if (picks) picking.current = false
    }
  }
  return { upload }
}

export type DriveUploads = ReturnType<typeof useDriveUploads>
