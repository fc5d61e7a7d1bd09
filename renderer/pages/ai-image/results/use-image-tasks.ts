import { useCallback, useEffect, useRef, useState } from 'react'
import type { ImageGenTask, ImageTaskQuery } from '../../../../common/records/image-gen'
import { useToast } from '../../../ui/toast/toast'
import { askImageGen } from '../ask-image-gen'
import { keepUnchanged } from './task-results'

const POLL_MS = 4000

interface TaskList {
  tasks: readonly ImageGenTask[]
  total: number
}

export interface ImageTasksOptions extends Required<Pick<ImageTaskQuery, 'genType' | 'page' | 'pageSize'>> {
  /** Another number loads at once. */
  refreshKey: number
}

/** One page of the tasks, looked at again every few seconds while the window can be seen. */
export function useImageTasks({ genType, page, pageSize, refreshKey }: ImageTasksOptions) {
  const { toast } = useToast()
  const [list, setList] = useState<TaskList>()
  const [error, setError] = useState('')
  const [loading, setLoading] = useState(true)
  /** Only the answer to the last request counts; 0 while none is under way. */
  const request = useRef(0)
  const isAsking = useRef(false)
  const hasToldFailure = useRef(false)

  const load = useCallback(async () => {
    const current = ++request.current
    isAsking.current = true
    const answer = await askImageGen((imageGen) =>
      imageGen.listTasks({ genType, page, pageSize, sortField: 'createTime' }),
    )
    if (current !== request.current) return
    isAsking.current = false
    setLoading(false)
    if (answer.ok) {
      const { items = [], total = items.length } = answer.data ?? {}
      setList((before) => {
        const tasks = keepUnchanged(before?.tasks ?? [], items)
        return before && tasks === before.tasks && total === before.total ? before : { tasks, total }
      })
    } else if (!hasToldFailure.current) toast(answer.error, { tone: 'error' })
    hasToldFailure.current = !answer.ok
    setError(answer.ok ? '' : answer.error)
  }, [genType, page, pageSize, toast])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another key asks for a new look
  useEffect(() => {
    setLoading(true)
    void load()
    const timer = setInterval(() => {
      if (!document.hidden && !isAsking.current) void load()
    }, POLL_MS)
    return () => {
      clearInterval(timer)
      request.current++
    }
  }, [load, refreshKey])

  return { list, error, loading, reload: load }
}
