import type { RemixTask } from '../../../../common/records/remix'
import { remixTaskTitle } from '../../../shell/remix-task-title'

/** The speech of its video is still being recognised. */
export const REMIX_TASK_STATUS_RUNNING = 0
export const REMIX_TASK_STATUS_SUCCESS = 1
export const REMIX_TASK_STATUS_FAILED = 2
/** A task that was made without a source video. */
export const BLANK_TASK_SOURCE_TYPE = 3

/** The open task besides its shots. Answers of saves lack much of it. */
export interface EasyMixTaskView {
  taskId: number
  taskStatus: number
  title: string
  sourceType: number
  /** Material project; 0 for none. */
  catalogId: number
  videoUrl: string
  /** Width over height. */
  videoAspectRatio: number
  videoSpriteUrl: string
  videoIndexJson: string
  asrJson: unknown
  rewriteLimits?: RemixTask['rewriteLimits']
  hasEditJson: boolean
}

const aspectKey = (taskId: number) => `easyMix.videoAspectRatio.${taskId}`

/** 0 when none is known. */
export function readStoredAspectRatio(taskId: number): number {
  if (!(taskId > 0)) return 0
  try {
    const ratio = Number(localStorage.getItem(aspectKey(taskId)))
    return Number.isFinite(ratio) && ratio > 0 ? ratio : 0
  } catch {
    return 0
  }
}

export function storeAspectRatio(taskId: number, ratio: number): void {
  if (!(taskId > 0) || !Number.isFinite(ratio) || ratio <= 0) return
  try {
    localStorage.setItem(aspectKey(taskId), String(ratio))
  } catch {
    // It is measured again next time.
  }
}

export function taskViewOf(detail: RemixTask, previous?: EasyMixTaskView): EasyMixTaskView {
  const { taskId, taskStatus, videoFile } = detail
  const before = previous?.taskId === taskId ? previous : undefined
  const usualRatio = videoFile?.url ? 9 / 16 : 16 / 9
  return {
    taskId,
    taskStatus,
    title: remixTaskTitle({ ...detail, title: detail.title || before?.title }),
    sourceType: detail.sourceType ?? before?.sourceType ?? 0,
    catalogId: detail.catalogId || before?.catalogId || 0,
    videoUrl: videoFile?.url || before?.videoUrl || '',
    videoAspectRatio: readStoredAspectRatio(taskId) || before?.videoAspectRatio || usualRatio,
    videoSpriteUrl: videoFile?.spriteUrl || before?.videoSpriteUrl || '',
    videoIndexJson: videoFile?.indexJson || before?.videoIndexJson || '',
    asrJson: detail.asrJson ?? before?.asrJson ?? {},
    rewriteLimits: detail.rewriteLimits ?? before?.rewriteLimits,
    hasEditJson: Boolean(detail.hasEditJson || before?.hasEditJson),
  }
}
