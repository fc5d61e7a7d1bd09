import { useEffect } from 'react'
import { isActivePage, subscribeActivePage } from '../../../shell/active-page'
import { useWorkbenchEditor } from '../../../workbench/workbench-provider'

/** The task that the page edits: its own, else the workbench's active one. Seen once, it opens here again. */
export function usePageTask(pageKey: string, ownTaskId: number | undefined): number | undefined {
  const { activeRemixTaskId, markMixTouched } = useWorkbenchEditor()
  const taskId = (ownTaskId && ownTaskId > 0 ? ownTaskId : activeRemixTaskId) || undefined
  useEffect(() => {
    if (!taskId) return
    const mark = () => {
      if (isActivePage(pageKey)) markMixTouched(taskId)
    }
    mark()
    return subscribeActivePage(mark)
  }, [taskId, pageKey, markMixTouched])
  return taskId
}
