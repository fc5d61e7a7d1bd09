import type { BackgroundTaskStatus } from '../../common/records/cloud'

// Reports come in coarse steps. "uniform" trails each report and catches up at a steady pace; "smooth" chases it
// quickly and then eases on, a little ahead. Neither shows the end before the task reports success.

export const TASK_PROGRESS_LEAD = 18
export const TASK_PROGRESS_CAP = 98
/** Points per second, as the other rates. */
export const TASK_PROGRESS_FINISH_RATE = 22
export const TASK_PROGRESS_START_LAG = 12
export const TASK_PROGRESS_MIN_LAG = 2
export const TASK_PROGRESS_LAG_DECAY = 2.8
export const TASK_PROGRESS_LEAD_GROWTH = 2.4
export const TASK_PROGRESS_UNIFORM_RATE = 16

const LONGEST_FRAME_SECONDS = 0.05

export type TaskProgressMode = 'smooth' | 'uniform'

/** What a view needs of a task; pages pass records of their own for work that has no task yet. */
export interface TaskProgressSource {
  id: string
  percent: number
  status: BackgroundTaskStatus
}

export interface FollowedProgress {
  id: string
  status: BackgroundTaskStatus
  shown: number
  reported: number
  /** How far the smooth mode may run ahead. */
  ceiling: number
  /** How far the uniform mode falls behind after a report. */
  startLag: number
  lastRiseMs: number
  lastFrameMs: number | undefined
}

/** The minimum wins when it is above the maximum. */
export const clampRange = (value: number, min: number, max: number): number => Math.max(min, Math.min(max, value))

const ceilingAbove = (shown: number, reported: number) =>
  Math.max(shown + 4, Math.min(TASK_PROGRESS_CAP, reported + TASK_PROGRESS_LEAD))

export function followTask(
  { id, percent, status }: TaskProgressSource,
  mode: TaskProgressMode,
  remembered: number | undefined,
  nowMs: number,
): FollowedProgress {
  const limit = status === 'success' ? 100 : TASK_PROGRESS_CAP
  const first = mode === 'uniform' ? clampRange(percent, 0, limit) : clampRange(Math.min(percent, 4), 1, limit)
  const shown = remembered === undefined ? first : clampRange(remembered, 0, limit)
  return {
    id,
    status,
    shown,
    reported: percent,
    ceiling: ceilingAbove(shown, percent),
    startLag: TASK_PROGRESS_START_LAG,
    lastRiseMs: nowMs,
    lastFrameMs: undefined,
  }
}

export function takeReport(progress: FollowedProgress, { percent, status }: TaskProgressSource, nowMs: number): void {
  progress.status = status
  if (percent <= progress.reported) return
  // A video that is converted reports each point. The lag for coarse steps would start anew with every one of them.
  progress.startLag = Math.min(TASK_PROGRESS_START_LAG, percent - progress.reported)
  progress.reported = percent
  progress.ceiling = Math.max(progress.ceiling, ceilingAbove(percent, percent))
  progress.lastRiseMs = nowMs
}

export function advanceProgress(progress: FollowedProgress, mode: TaskProgressMode, nowMs: number): void {
  const seconds = Math.min(LONGEST_FRAME_SECONDS, (nowMs - (progress.lastFrameMs ?? nowMs)) / 1000)
  progress.lastFrameMs = nowMs
  const { status } = progress
  if (status === 'queued') return
  if (status === 'error' || status === 'cancelled') progress.shown = progress.reported
  else if (mode === 'uniform') progress.shown = nextUniform(progress, seconds, nowMs)
  else progress.shown = nextSmooth(progress)
}

function nextUniform(progress: FollowedProgress, seconds: number, nowMs: number) {
  const { status, shown, reported, startLag, lastRiseMs } = progress
  if (status === 'success') return Math.min(100, shown + TASK_PROGRESS_FINISH_RATE * seconds)
  const waited = (nowMs - lastRiseMs) / 1000
  const lag = Math.max(TASK_PROGRESS_MIN_LAG, startLag - TASK_PROGRESS_LAG_DECAY * waited)
  const lead = Math.min(TASK_PROGRESS_LEAD, TASK_PROGRESS_LEAD_GROWTH * waited)
  const target = Math.min(reported + TASK_PROGRESS_LEAD, TASK_PROGRESS_CAP, Math.max(0, reported - lag) + lead)
  return shown < target - 0.01 ? Math.min(target, shown + TASK_PROGRESS_UNIFORM_RATE * seconds) : shown
}

/** Steps by the frame, not by time. */
function nextSmooth(progress: FollowedProgress): number {
  const { status, shown, reported, ceiling } = progress
  if (status === 'success') return shown >= 99.5 ? 100 : Math.min(100, shown + Math.max(1.2, (100 - shown) * 0.22))
  let next = shown
  if (shown < reported) next = Math.min(reported, shown + Math.max(0.35, (reported - shown) * 0.16))
  else if (shown < ceiling) next = Math.min(ceiling, shown + Math.max(0.04, (ceiling - shown) * 0.012))
  else if (ceiling < TASK_PROGRESS_CAP) {
    progress.ceiling = Math.min(TASK_PROGRESS_CAP, ceiling + 0.02)
    next = shown + 0.02
  } else next = shown + 0.008
  return clampRange(next, 0, TASK_PROGRESS_CAP)
}
