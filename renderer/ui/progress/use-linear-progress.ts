/*
 * Moves a percent at constant speed, one step per animation frame, and stops at the maximum until
 * the caller says the work is done. Completion cancels the frames, shows 100 and reports once
 * after a delay; only becoming inactive readies it for another report.
 */
import { useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../../common/numbers'
import { useLatest } from '../use-latest'

export interface LinearProgressOptions {
  active: boolean
  completing?: boolean
  onComplete?: () => void
  startProgress?: number
  maxProgress?: number
  expectedDurationMs?: number
  completeDelayMs?: number
}

/** A percent that walks straight to its maximum over the expected time, and jumps to 100 once the work is done. */
export function useLinearProgress({
  active,
  completing = false,
  onComplete,
  startProgress = 0,
  maxProgress = 99,
  expectedDurationMs = 5000,
  completeDelayMs = 1000,
}: LinearProgressOptions): number {
  const [percent, setPercent] = useState(0)
  // A ref, since it must outlast changes of `completing` without causing a draw.
  const reported = useRef(false)
  const latest = useLatest(onComplete)

  useLayoutEffect(() => {
    if (active) return
    reported.current = false
    setPercent(0)
  }, [active])

  useLayoutEffect(() => {
    if (!active || completing) return
    const start = clamp(startProgress, 0, maxProgress)
    // From 50 to 99 in 1000 ms gives 0.049 per ms, so 74.5 after 500 ms. At least 1 ms is taken,
    // to avoid dividing by zero.
    const perMs = Math.max(0, maxProgress - start) / Math.max(1, expectedDurationMs)
    const began = performance.now()
    let frame = 0
    const step = (now: number) => {
      // A frame's timestamp can lie slightly before `began`; without the lower limit the percent
      // would dip under its start.
      const next = Math.min(maxProgress, start + Math.max(0, now - began) * perMs)
      setPercent(next)
      if (next < maxProgress) frame = requestAnimationFrame(step)
    }
    setPercent(start)
    frame = requestAnimationFrame(step)
    return () => cancelAnimationFrame(frame)
  }, [active, completing, startProgress, maxProgress, expectedDurationMs])

  useLayoutEffect(() => {
    if (!active || !completing) return
    setPercent(100)
    if (reported.current) return
    const timer = window.setTimeout(() => {
      // Set only when the report is made, so a timer cleared earlier can still be followed by a
      // new one.
      reported.current = true
      latest.current?.()
    }, completeDelayMs)
    return () => window.clearTimeout(timer)
  }, [active, completing, completeDelayMs, latest])

  return percent
}
