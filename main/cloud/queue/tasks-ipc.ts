import { objects } from '../../../bridge/objects'
import { handle, type Send } from '../../core/channels'
import { onUserChange } from '../../core/session'
import { removeAbandonedWork } from '../../media/work-folders'
import { musicTasks } from './music-tasks'
import { startUpload } from './start-upload'
import { TaskManager } from './task-manager'

const { tasks } = objects
let manager: TaskManager | undefined

/** The requests of the `tasks` object, over the application's one queue. */
export function registerBackgroundTasksIpc(send: Send): void {
  void removeAbandonedWork()
  manager ??= new TaskManager((changes) => send(tasks.onUpdate, changes))
  const queue = manager
  const ok = { ok: true } as const
  onUserChange(() => queue.clear())

  handle(tasks.list, () => queue.list())
  handle(tasks.startVideoUpload, (_page, request) =>
    startUpload(request, queue, (made) => send(tasks.onUploadFoldersReady, made)),
  )
  handle(tasks.startMusicBatch, (_page, request) => ({ taskIds: queue.add(musicTasks(request)) }))
  handle(tasks.cancel, (_page, id) => {
    queue.cancel(id)
    return ok
  })
  handle(tasks.dismiss, (_page, id) => {
    queue.dismiss(id)
    return ok
  })
  handle(tasks.dismissFinished, () => {
    queue.dismissFinished()
    return ok
  })
}
