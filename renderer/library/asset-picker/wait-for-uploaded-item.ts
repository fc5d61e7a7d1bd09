import type { BackgroundTask, CloudItem } from '../../../common/records/cloud'
import { translate } from '../../i18n/translate'
import { isTaskActive, taskDisplayTitle } from '../../task-center/background-task'

/** What an ended upload made; fails as the upload did. */
async function uploadedItem(task: BackgroundTask): Promise<CloudItem | undefined> {
  const { status, error, meta } = task
  if (status !== 'success') {
    const reason = error || translate('aiFilm.picker.uploadFailed')
    throw new Error(translate('notification.toast.error', { name: taskDisplayTitle(task), reason }))
  }
  if (!meta.cloudFileId) throw new Error(translate('aiFilm.picker.uploadNoFile'))
  const answer = await window.cloud.query({ ids: [meta.cloudFileId] })
  if (!answer.ok) throw new Error(answer.error || translate('aiFilm.picker.readFailed'))
  return answer.data.items[0]
}

/** The cloud file of an upload task, as soon as it is there. */
export async function waitForUploadedCloudItem(taskId: string): Promise<CloudItem | undefined> {
  let stop = () => {}
  try {
    const ended = await new Promise<BackgroundTask>((resolve, reject) => {
      const look = (tasks: readonly BackgroundTask[]) => {
        const task = tasks.find(({ id }) => id === taskId)
        if (task && !isTaskActive(task)) resolve(task)
      }
      // Listening comes first: a task that ends before the list is answered is not missed.
      stop = window.tasks.onUpdate(look)
      window.tasks.list().then(look, reject)
    })
    return await uploadedItem(ended)
  } finally {
    stop()
  }
}
