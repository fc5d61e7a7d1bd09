import { useEffect, useRef } from 'react'
import type { BackgroundTask } from '../../../../common/records/cloud'
import { MODERATION } from '../../../library/grid/file-cover'
import { useIsActivePage } from '../../../shell/active-page'
import { TASK_COMPLETE_EVENT } from '../../../task-center/background-task'
import { useStore } from '../../../ui/store'
import type { CloudDrive } from '../document/cloud-drive'

/** Files that end together are looked for once. */
const GATHER_MS = 220
const LOOK_AGAIN_MS = 10_000

/** Whether a finished upload changed what is on screen, be it only that its own card has to go. */
function concerns(drive: CloudDrive, { meta }: BackgroundTask): boolean {
  const { place } = drive
  if (!place) return true
  const { folderIds = {} } = drive.folders.pathTo(place.folderId).at(-1) ?? {}
  const folders = drive.listing.state.items.flatMap(({ id, folder }) => (folder ? id : []))
  const shown = new Set([place.folderId, ...Object.values(folderIds), ...folders])
  return shown.has(meta.parentId ?? 0) || shown.has(meta.batchRootFolderId ?? 0)
}

/** Keeps the page up to date: as uploads end, when the user comes back to it, and while something is still open. */
export function useDriveRefresh(drive: CloudDrive): void {
  useEffect(() => {
    let timer = 0
    let withFolders = false
    const schedule = (folders: boolean) => {
      withFolders ||= folders
      clearTimeout(timer)
      timer = window.setTimeout(() => {
        if (withFolders) void drive.folders.reload()
        withFolders = false
        void drive.refreshEntries()
      }, GATHER_MS)
    }
    const onTask = (event: Event) => {
      const { detail: task } = event as CustomEvent<BackgroundTask>
      if (task?.business !== 'cloud-material' || task.status !== 'success') return
      void drive.loadStats()
      if (concerns(drive, task)) schedule(false)
    }
    window.addEventListener(TASK_COMPLETE_EVENT, onTask)
    const stop = window.tasks.onUploadFoldersReady(() => schedule(true))
    return () => {
      clearTimeout(timer)
      window.removeEventListener(TASK_COMPLETE_EVENT, onTask)
      stop()
    }
  }, [drive])

  // Colleagues work in the same drive, and so do the user's own editors.
  const isShown = useIsActivePage('home')
  const wasHidden = useRef(false)
  useEffect(() => {
    const refresh = () => void drive.refresh()
    if (!isShown) {
      wasHidden.current = true
      return
    }
    if (wasHidden.current) refresh()
    window.addEventListener('focus', refresh)
    return () => window.removeEventListener('focus', refresh)
  }, [drive, isShown])

  const isOutdated = useStore(drive.folders, ({ outdated }) => outdated)
  const isOpen = useStore(
    drive.listing,
    ({ items, error }) => error !== '' || items.some(({ moderationStatus }) => moderationStatus === MODERATION.pending),
  )
  const recycleMode = useStore(drive, (state) => state.recycleMode)
  useEffect(() => {
    if (!isOutdated && (!isOpen || recycleMode)) return
    const timer = setInterval(() => {
      if (document.visibilityState !== 'visible') return
      if (isOutdated) void drive.folders.reload()
      void drive.refreshEntries()
    }, LOOK_AGAIN_MS)
    return () => clearInterval(timer)
  }, [drive, isOutdated, isOpen, recycleMode])
}
