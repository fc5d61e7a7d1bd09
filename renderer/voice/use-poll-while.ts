import { useEffect } from 'react'
import { useLatest } from '../ui/use-latest'

const INTERVAL_MS = 1500

/** Calls back again and again for as long as `active` holds. */
export function usePollWhile(callback: () => void, active: boolean): void {
  const latest = useLatest(callback)
  useEffect(() => {
    if (!active) return
    const timer = setInterval(() => latest.current(), INTERVAL_MS)
    return () => clearInterval(timer)
  }, [active, latest])
}
