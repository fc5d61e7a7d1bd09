import type { BackgroundTask, BackgroundTaskStatus } from '../../common/records/cloud'

/** Dispatched on the window with the finished task as detail; material panels reload the folder they show. */
export const TASK_COMPLETE_EVENT = 'cloud-material:task-complete'

export const TASK_BUSINESS_LABELS: Readonly<Record<string, string>> = { 'cloud-material': '我的云盘' }

const KINDS = { 1: 'video', 4: 'music', 6: 'image' } as const

/** What is brought by the task, as a key of the texts. */
export function taskKind({ meta: { uploadType } }: Pick<BackgroundTask, 'meta'>) {
  const kind = uploadType && uploadType in KINDS ? KINDS[uploadType as keyof typeof KINDS] : 'file'
  return `notification.kind.${kind}` as const
}

export const isActiveTaskStatus = (status: BackgroundTaskStatus): boolean => status === 'queued' || status === 'running'
export const isTaskActive = ({ status }: Pick<BackgroundTask, 'status'>): boolean => isActiveTaskStatus(status)

const TITLE_SEPARATOR = ' · '

/** The name alone: its group and its kind stand beside it. */
export function taskDisplayTitle({ kind, title }: Pick<BackgroundTask, 'kind' | 'title'>): string {
  if (kind === 'video-upload') return title.replace(/^上传 /, '')
  const separator = title.indexOf(TITLE_SEPARATOR)
  return separator < 0 ? title : title.slice(separator + TITLE_SEPARATOR.length)
}

export const countVisibleTasks = (tasks: readonly BackgroundTask[]): number =>
  tasks.filter(({ dismissed, status }) => !dismissed && status !== 'cancelled').length
