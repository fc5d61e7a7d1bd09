import type { BackgroundTask, MusicBatchRequest, UploadRequest, UploadStarted } from '../common/records/cloud'
import { mergeTaskChanges } from '../common/task-changes'
import { keptPush, plain, push } from './member'

export const tasks = {
  list: plain<() => BackgroundTask[]>('task:list'),
  startVideoUpload: plain<(request: UploadRequest) => UploadStarted>('task:startVideoUpload'),
  startMusicBatch: plain<(request: MusicBatchRequest) => { taskIds: string[] }>('task:startMusicBatch'),
  cancel: plain<(id: string) => { ok: true }>('task:cancel'),
  dismiss: plain<(id: string) => { ok: true }>('task:dismiss'),
  dismissFinished: plain<() => { ok: true }>('task:dismissFinished'),
  onUpdate: keptPush('task:update', 'task:list', mergeTaskChanges),
  /** Root folders just made under `parentId`, before any of their files is queued. */
  onUploadFoldersReady: push<{ parentId: number; folderIds: number[] }>('task:upload-folders-ready'),
}
