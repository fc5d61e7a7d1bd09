import { useEffect, useRef } from 'react'
import type { BackgroundTask, CloudItem } from '../../../../common/records/cloud'
import { TASK_COMPLETE_EVENT } from '../../../task-center/background-task'
import { useLatest } from '../../../ui/use-latest'

/** Whether a finished upload changed what a folder shows. */
function concerns({ business, status, meta }: BackgroundTask, folderId: number, items: readonly CloudItem[]): boolean {
  if (business !== 'cloud-material' || status !== 'success') return false
  const { parentId = 0, batchRootFolderId } = meta
  return (
    parentId === folderId ||
    batchRootFolderId === folderId ||
    items.some(({ id, folder }) => folder && id === batchRootFolderId)
  )
}

/** Keeps the open folder up to date: while files arrive in it, and when its page is shown again. */
export function useFolderRefresh(
  folderId: number,
  items: readonly CloudItem[],
  refresh: () => void,
  isShown = true,
): void {
  const wasLeft = useRef(false)
  useEffect(() => {
    // Other pages move and delete files as well.
    if (isShown && wasLeft.current) refresh()
    wasLeft.current = !isShown
  }, [isShown, refresh])

  const latest = useLatest({ folderId, items, refresh })
  useEffect(() => {
    const onTask = (event: Event) => {
      const { detail } = event as CustomEvent<BackgroundTask>
      if (detail && concerns(detail, latest.current.folderId, latest.current.items)) latest.current.refresh()
    }
    window.addEventListener(TASK_COMPLETE_EVENT, onTask)
    const stops = [
      window.library.onUploaded(() => latest.current.refresh()),
      window.tasks.onUploadFoldersReady(({ parentId = 0 }) => {
        if (parentId === latest.current.folderId) latest.current.refresh()
      }),
    ]
    return () => {
      window.removeEventListener(TASK_COMPLETE_EVENT, onTask)
      for (const stop of stops) stop()
    }
  }, [latest])
}
