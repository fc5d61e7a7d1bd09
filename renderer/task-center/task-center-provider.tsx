import { type ReactNode, type RefObject, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react'
import type { BackgroundTask, MusicBatchRequest, UploadRequest, UploadStarted } from '../../common/records/cloud'
import { AuthContext } from '../account/auth-provider'
import { translate } from '../i18n/translate'
import { createHeldContext, useHeldContext } from '../ui/held-context'
import { useToast } from '../ui/toast/toast'
import { countVisibleTasks } from './background-task'
import { TaskDrawer } from './task-drawer'
import { TaskLoadingModal } from './task-loading-modal'
import { useForegroundTask } from './use-foreground-task'
import { useTaskList } from './use-task-list'

export interface TaskStartOptions {
  /** Starts without following the first task in the modal. */
  silent?: boolean
}

export interface TaskCenterValue {
  /** As last pushed, newest first. */
  tasks: readonly BackgroundTask[]
  badgeCount: number
  drawerOpen: boolean
  toggleDrawer: () => void
  openDrawer: () => void
  closeDrawer: () => void
  foregroundTaskId: string | null
  showForegroundTask: (taskId: string) => void
  moveTaskToBackground: () => void
  startVideoUpload: (request: UploadRequest, options?: TaskStartOptions) => Promise<UploadStarted>
  startMusicBatch: (request: MusicBatchRequest, options?: TaskStartOptions) => Promise<{ taskIds: string[] }>
  dismissTask: (taskId: string) => void
  dismissFinishedTasks: () => void
  cancelTask: (taskId: string) => void
  /** For the element of a message-centre button. */
  messageIconRef: RefObject<HTMLElement | null>
}

export const TaskCenterContext = createHeldContext<TaskCenterValue>()

// The change shows when the next list arrives; a call that fails changes nothing and reaches the log by itself.
const taskRequests = {
  dismissTask: (taskId: string) => void window.tasks.dismiss(taskId),
  dismissFinishedTasks: () => void window.tasks.dismissFinished(),
  cancelTask: (taskId: string) => void window.tasks.cancel(taskId),
}

export function TaskCenterProvider({ children }: { children: ReactNode }) {
  const { toast } = useToast()
  const tasks = useTaskList()
  const { id: foregroundTaskId, task: foregroundTask, follow } = useForegroundTask(tasks)
  const [drawerOpen, setDrawerOpen] = useState(false)
  const messageIconRef = useRef<HTMLElement>(null)
  const loggedIn = Boolean(useContext(AuthContext)?.session?.token)

  useEffect(() => {
    if (loggedIn) return
    // Nothing of an account stays above the login page.
    setDrawerOpen(false)
    follow(null)
  }, [loggedIn, follow])

  const moveTaskToBackground = useCallback(() => {
    follow(null)
    toast(translate('notification.toast.inBackground'))
  }, [follow, toast])

  const operations = useMemo(() => {
    const showForegroundTask = (taskId: string) => {
      setDrawerOpen(false)
      follow(taskId)
    }
    const followFirst = ([first]: string[], { silent = false }: TaskStartOptions = {}) => {
      if (first && !silent) showForegroundTask(first)
    }
    return {
      ...taskRequests,
      showForegroundTask,
      toggleDrawer: () => setDrawerOpen((open) => !open),
      openDrawer: () => setDrawerOpen(true),
      closeDrawer: () => setDrawerOpen(false),
      async startVideoUpload(request: UploadRequest, options?: TaskStartOptions) {
        const started = await window.tasks.startVideoUpload(request)
        followFirst(started.taskIds, options)
        return started
      },
      async startMusicBatch(request: MusicBatchRequest, options?: TaskStartOptions) {
        const started = await window.tasks.startMusicBatch(request)
        followFirst(started.taskIds, options)
        return started
      },
    }
  }, [follow])

  const value = useMemo<TaskCenterValue>(
    () => ({
      ...operations,
      tasks,
      badgeCount: countVisibleTasks(tasks),
      drawerOpen,
      foregroundTaskId,
      moveTaskToBackground,
      messageIconRef,
    }),
    [operations, tasks, drawerOpen, foregroundTaskId, moveTaskToBackground],
  )
  return (
    <TaskCenterContext.live value={value}>
      {children}
      <TaskDrawer
        open={drawerOpen}
        tasks={tasks}
        onClose={operations.closeDrawer}
        onDismissFinished={operations.dismissFinishedTasks}
      />
      <TaskLoadingModal
        open={foregroundTask !== undefined}
        task={foregroundTask}
        onBackground={moveTaskToBackground}
        onClose={() => follow(null)}
      />
    </TaskCenterContext.live>
  )
}

export function useTaskCenter(): TaskCenterValue {
  const value = useHeldContext(TaskCenterContext)
  if (!value) throw new Error('useTaskCenter 必须在 TaskCenterProvider 内使用')
  return value
}
