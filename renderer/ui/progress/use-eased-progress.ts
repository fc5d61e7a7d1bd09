/*
 * Turns time passed into a percent along a curve that slows down as it rises. A timer redraws it
 * while the work runs; completion stops the timer, sets 100 and calls `onComplete` after the hold.
 * Becoming inactive sets it back to 0.
 */
import { useEffect, useLayoutEffect, useState } from 'react'
import { useLatest } from '../use-latest'

export interface EasedProgressOptions {
  active: boolean
  completing?: boolean
  holdMs?: number
  onComplete?: () => void
  /** In seconds; after this time 63 of 100 are reached. */
  timeConstant?: number
}

/** A whole percent that comes ever closer to 99, and jumps to 100 once the work is done. */
export function useEasedProgress({
  active,
  completing = false,
  holdMs = 420,
  onComplete,
  timeConstant = 1.1,
}: EasedProgressOptions): number {
  const [percent, setPercent] = useState(0)
  const latest = useLatest(onComplete)

  useLayoutEffect(() => {
    if (!active) setPercent(0)
  }, [active])

  useEffect(() => {
    if (!active || completing) return
    const began = performance.now()
    const timer = window.setInterval(() => {
      const seconds = (performance.now() - began) / 1000
      // Reckoned from the start time, not added up, so late ticks lose nothing. With 1.1 s, one
      // constant gives 63 and two give 86; the cap keeps rounding from reaching 100.
      setPercent(Math.min(99, Math.round(100 * (1 - Math.exp(-seconds / timeConstant)))))
    }, 100)
    return () => window.clearInterval(timer)
  }, [active, completing, timeConstant])

  useLayoutEffect(() => {
    if (!active || !completing) return
    setPercent(100)
    // Reads the newest callback when it fires, so a new function from the caller does not restart
    // the hold.
    const timer = window.setTimeout(() => latest.current?.(), holdMs)
    return () => window.clearTimeout(timer)
  }, [active, completing, holdMs, latest])

  return percent
}
