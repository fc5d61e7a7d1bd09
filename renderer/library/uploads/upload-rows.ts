import type { BackgroundTask, BackgroundTaskStatus, CloudUploadType } from '../../../common/records/cloud'
import { isTaskActive, taskDisplayTitle } from '../../task-center/background-task'
import type { FolderUploadProgress } from '../grid/material-card'

/** A file on its way into a folder that a grid shows. */
export interface UploadRow {
  key: string
  taskId: string
  name: string
  percent: number
  status: BackgroundTaskStatus
  stepLabel: string
}

/** null stands for every type. */
type TypeFilter = CloudUploadType | null

const isUpload = ({ business, kind, meta }: BackgroundTask, uploadType: TypeFilter): boolean =>
  business === 'cloud-material' && kind === 'video-upload' && (uploadType === null || meta.uploadType === uploadType)

const activeUploads = (tasks: readonly BackgroundTask[], uploadType: TypeFilter, unlisted?: ReadonlySet<string>) =>
  tasks.filter((task) => (isTaskActive(task) || unlisted?.has(task.id)) && isUpload(task, uploadType))

/** The one that runs comes first, then those that wait for their turn. Those of `unlisted` have ended, and stay. */
export function uploadRowsForFolder(
  tasks: readonly BackgroundTask[],
  folder: number | ReadonlySet<number | undefined>,
  uploadType: TypeFilter = 1,
  { anyParent = false, unlisted }: { anyParent?: boolean; unlisted?: ReadonlySet<string> } = {},
): UploadRow[] {
  const folderIds = typeof folder === 'number' ? new Set([folder]) : folder
  return activeUploads(tasks, uploadType, unlisted)
    .filter(({ meta }) => anyParent || folderIds.has(meta.parentId))
    .reverse()
    .map((task) => ({
      key: task.id,
      taskId: task.id,
      name: task.meta.fileName || taskDisplayTitle(task),
      percent: task.percent,
      status: task.status,
      stepLabel: task.stepLabel,
    }))
}

export const countOtherFolderUploads = (
  tasks: readonly BackgroundTask[],
  folderId: number,
  uploadType: TypeFilter = 1,
): number => activeUploads(tasks, uploadType).filter(({ meta }) => (meta.parentId ?? 0) !== folderId).length

/** The uploads of every folder at once, for a grid with many of them. Folders without a running upload are not listed. */
export function folderUploads(
  tasks: readonly BackgroundTask[],
  uploadType: TypeFilter = 1,
): ReadonlyMap<number, FolderUploadProgress> {
  const counts = new Map<number, { done: number; total: number }>()
  for (const task of tasks) {
    if (!isUpload(task, uploadType)) continue
    for (const folderId of new Set([task.meta.batchRootFolderId, task.meta.parentId])) {
      if (folderId === undefined) continue
      const count = counts.get(folderId) ?? { done: 0, total: 0 }
      count.total++
      if (!isTaskActive(task)) count.done++
      counts.set(folderId, count)
    }
  }
  const running = [...counts].filter(([, { done, total }]) => done < total)
  return new Map(
    running.map(([id, { done, total }]) => [id, { done, total, percent: Math.round((done / total) * 100) }]),
  )
}

/** Nothing when no upload runs into the folder. */
export const folderUploadProgress = (
  tasks: readonly BackgroundTask[],
  folderId: number,
  uploadType: TypeFilter = 1,
): FolderUploadProgress | undefined => folderUploads(tasks, uploadType).get(folderId)
