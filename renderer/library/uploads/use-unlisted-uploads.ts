import { useEffect, useMemo, useState } from 'react'
import type { BackgroundTask, CloudItem } from '../../../common/records/cloud'
import { TASK_COMPLETE_EVENT } from '../../task-center/background-task'

export interface AskedListing {
  items: readonly CloudItem[]
  /** When the last request that was answered or failed was sent, by `performance.now()`. */
  askedAt: number
}

/**
 * Ids of the uploads that have ended since the listing was asked for, so that their files can't be in it yet. A later
 * listing ends that even without the file, which may have been moved or deleted, and so does one that fails: whoever
 * shows these uploads has to ask again when one ends.
 */
export function useUnlistedUploads({ items, askedAt }: AskedListing): ReadonlySet<string> {
  const [ended, setEnded] = useState<readonly { task: BackgroundTask; at: number }[]>([])
  useEffect(() => {
    const onTask = (event: Event) => {
      const { detail: task, timeStamp: at } = event as CustomEvent<BackgroundTask>
      setEnded((others) => [...others, { task, at }])
    }
    window.addEventListener(TASK_COMPLETE_EVENT, onTask)
    return () => window.removeEventListener(TASK_COMPLETE_EVENT, onTask)
  }, [])
  return useMemo(() => {
    const listed = new Set<number | undefined>(items.map(({ id }) => id))
    const unlisted = ended.filter(({ task, at }) => at > askedAt && !listed.has(task.meta.cloudFileId))
    return new Set(unlisted.map(({ task }) => task.id))
  }, [ended, items, askedAt])
}
