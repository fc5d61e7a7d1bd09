import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import {
  advanceProgress,
  type FollowedProgress,
  followTask,
  type TaskProgressMode,
  type TaskProgressSource,
  takeReport,
} from './task-progress'

/** The last percent shown for each task, so that a view mounted again goes on from there. */
const taskProgressMemory = new Map<string, number>()

/** A whole percent that moves steadily between the coarse ones a task reports; 0 without a task. */
export function useSmoothedTaskProgress(
  task: TaskProgressSource | null | undefined,
  mode: TaskProgressMode = 'smooth',
): number {
  const followed = useRef<FollowedProgress>(undefined)
  const [percent, setPercent] = useState(0)
  const id = task?.id
  const reported = task?.percent ?? 0
  const status = task?.status ?? 'queued'

  useLayoutEffect(() => {
    if (id === undefined) {
      followed.current = undefined
      setPercent(0)
      return
    }
    const source = { id, percent: reported, status }
    if (followed.current?.id === id) {
      takeReport(followed.current, source, performance.now())
      return
    }
    followed.current = followTask(source, mode, taskProgressMemory.get(id), performance.now())
    show(followed.current, setPercent)
  }, [id, reported, status, mode])

  useEffect(() => {
    if (id === undefined) return
    let frame = requestAnimationFrame(function draw(now) {
      if (followed.current) {
        advanceProgress(followed.current, mode, now)
        show(followed.current, setPercent)
      }
      frame = requestAnimationFrame(draw)
    })
    return () => cancelAnimationFrame(frame)
  }, [id, mode])

  return percent
}

function show({ id, shown }: FollowedProgress, setPercent: (percent: number) => void): void {
  const percent = Math.round(shown)
  taskProgressMemory.set(id, percent)
  setPercent(percent)
}
