import { type Dispatch, type SetStateAction, useRef, useState } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { useTaskCenter } from '../../task-center/task-center-provider'
import { useToast } from '../../ui/toast/toast'
import { ASSET_PICKER_KINDS, ASSET_UPLOAD_SIZE_LIMITS, type AssetPickerKind, isSoundKind } from './asset-kinds'
import { addToSelection } from './use-asset-selection'
import { waitForUploadedCloudItem } from './wait-for-uploaded-item'

export interface AssetImportOptions {
  kind: AssetPickerKind
  maxCount: number
  folderId: number
  reload: () => Promise<void>
  setSelected: Dispatch<SetStateAction<readonly CloudItem[]>>
  onSoundImported: (item: CloudItem) => void
}

/** Brings new files in, one at a time, and chooses what arrived. */
export function useAssetImports({
  kind,
  maxCount,
  folderId,
  reload,
  setSelected,
  onSoundImported,
}: AssetImportOptions) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const { startVideoUpload } = useTaskCenter()
  const [taskIds, setTaskIds] = useState<readonly string[]>([])
  const [importingSound, setImportingSound] = useState(false)
  const busy = useRef(false)
  const { uploadType, extensions, accepts } = ASSET_PICKER_KINDS[kind]

  const importSound = async (soundKind: 'voice' | 'bgm') => {
    setImportingSound(true)
    try {
      const answer = await window.clone.pickTrack({ parentId: folderId, kind: soundKind })
      if (answer.cancelled || !answer.item) return
      await reload()
      setSelected([answer.item])
      onSoundImported(answer.item)
    } finally {
      setImportingSound(false)
    }
  }

  const upload = async () => {
    const isVideo = kind === 'source'
    const { cancelled, taskIds: started } = await startVideoUpload(
      {
        uploadType,
        parentId: folderId,
        pickMode: 'files',
        videoOnly: isVideo,
        imageOnly: !isVideo,
        audioOnly: false,
        single: true,
        mediaLimits: ASSET_UPLOAD_SIZE_LIMITS,
        allowedExts: extensions,
      },
      { silent: true },
    )
    if (cancelled) return
    setTaskIds(started)
    const arrived: CloudItem[] = []
    const failures: unknown[] = []
    for (const taskId of started) {
      try {
        const item = await waitForUploadedCloudItem(taskId)
        if (item && accepts(item)) arrived.push(item)
      } catch (failure) {
        failures.push(failure)
      }
      setTaskIds((now) => now.filter((id) => id !== taskId))
    }
    await reload()
    setSelected((now) => {
      const fresh = arrived.filter(({ id }) => !now.some((item) => item.id === id))
      if (maxCount === 1) return fresh.slice(0, 1).concat(fresh.length ? [] : now)
      return fresh.reduce((list, item) => addToSelection(list, item, maxCount) ?? list, now)
    })
    // Told last: one file that can't be used takes none of the others with it.
    if (failures.length) throw failures[0]
  }

  const add = async () => {
    if (busy.current) return
    if (!(folderId > 0)) return toast(t('aiFilm.picker.pickCatalogFirst'))
    busy.current = true
    try {
      await (isSoundKind(kind) ? importSound(kind) : upload())
    } catch (failure) {
      toastError((failure instanceof Error && failure) || t('aiFilm.picker.uploadFailed'))
    } finally {
      busy.current = false
      setTaskIds([])
    }
  }
  return { taskIds, importingSound, add }
}
