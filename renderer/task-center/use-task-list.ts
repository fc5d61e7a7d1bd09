import { useEffect, useState } from 'react'
import type { Bridge } from '../../bridge/objects'
import type { BackgroundTask, BackgroundTaskStatus } from '../../common/records/cloud'
import { useToast } from '../ui/toast/toast'
import { TASK_COMPLETE_EVENT } from './background-task'

/** The main process's task list. How a cloud-drive task ended is told to the user; the open pages hear of what came. */
export function useTaskList(): readonly BackgroundTask[] {
  const { toast } = useToast()
  const [tasks, setTasks] = useState<readonly BackgroundTask[]>([])
  const [lastStatus] = useState(() => new Map<string, BackgroundTaskStatus>())

  useEffect(() => {
    const { tasks: bridge }: Partial<Bridge> = window
    if (!bridge) return
    let isFirst = true
    const takeList = (list: readonly BackgroundTask[]) => {
      setTasks(list)
      // A short task may have ended before its first state arrived; what the first list holds ended earlier.
      const changed = list.filter(({ id, status, business }) => {
        const before = lastStatus.get(id) ?? (isFirst ? status : undefined)
        lastStatus.set(id, status)
        return business === 'cloud-material' && status !== before
      })
      isFirst = false
      for (const task of changed.filter(({ status }) => status === 'success')) {
        toast(`${task.title} 已完成`)
        window.dispatchEvent(new CustomEvent(TASK_COMPLETE_EVENT, { detail: task }))
      }
      const failed = changed.find(({ status }) => status === 'error')
      if (failed) toast([`${failed.title} 失败`, failed.error].filter(Boolean).join('：'), { tone: 'error' })
    }
    // Without an answer the first push brings the list.
    bridge.list().then(takeList, () => {})
    return bridge.onUpdate(takeList)
  }, [toast, lastStatus])

  return tasks
}
