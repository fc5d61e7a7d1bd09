import { useCallback, useEffect, useState } from 'react'
import { useLatest } from '../use-latest'

/** So long a press on "more" shows, even when the next items are there at once. */
const SHORTEST_MS = 300

export interface LoadMoreFeedback {
  busy: boolean
  start: () => void
}

export interface LoadMoreOptions {
  /** The load that `start` brings about. Leave it out for a list that is there already. */
  loading?: boolean
  /** Called once, when the feedback ends. */
  onDone?: () => void
}

/** Keeps a "more" button busy from its press until the load that follows has ended. */
export function useLoadMoreFeedback({ loading = false, onDone }: LoadMoreOptions): LoadMoreFeedback {
  const [phase, setPhase] = useState<'rest' | 'shown' | 'waiting'>('rest')
  const done = useLatest(onDone)
  useEffect(() => {
    if (phase !== 'shown') return
    const timer = setTimeout(() => setPhase('waiting'), SHORTEST_MS)
    return () => clearTimeout(timer)
  }, [phase])
  useEffect(() => {
    if (phase !== 'waiting' || loading) return
    setPhase('rest')
    done.current?.()
  }, [phase, loading, done])
  const start = useCallback(() => setPhase((now) => (now === 'rest' ? 'shown' : now)), [])
  return { busy: phase !== 'rest', start }
}
