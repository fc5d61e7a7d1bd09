import { useEffect, useState } from 'react'
import type { BackgroundTask } from '../../common/records/cloud'

const SHOWN_AFTER_SUCCESS_MS = 800

/** The one task that the modal follows, until it has ended well or the user lets it go. */
export function useForegroundTask(tasks: readonly BackgroundTask[]) {
  const [id, follow] = useState<string | null>(null)
  const task = id === null ? undefined : tasks.find((listed) => listed.id === id)

  useEffect(() => {
    if (id === null) return
    if (!task) follow(null)
    if (task?.status !== 'success') return
    const timer = window.setTimeout(() => follow(null), SHOWN_AFTER_SUCCESS_MS)
    return () => window.clearTimeout(timer)
  }, [id, task])

  return { id, task, follow }
}
