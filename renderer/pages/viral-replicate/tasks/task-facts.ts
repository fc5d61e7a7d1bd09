import { twoDigits } from '../../../../common/numbers'
import type { CloneTask } from '../../../../common/records/clone'
import { translate } from '../../../i18n/translate'

/** Of processing for each second of film. */
const WORK_MS = 30_000
/** From the end of a task. */
const LATEST_ADDRESS_MS = 600_000
const PICTURE = /\.(?:png|jpe?g|webp|gif|bmp|avif)$/
const USUAL_SHORT_SIDE = 480

export const isTaskRunning = ({ taskStatus }: CloneTask): boolean => taskStatus < 2
/** To be looked at again: a task may be done a moment before its film has an address. One that was deleted has none. */
export function isTaskOpen(task: CloneTask): boolean {
  const { taskStatus, resultUrl, createTime, updateTime } = task
  const endedAt = Date.parse(updateTime || createTime)
  return isTaskRunning(task) || (taskStatus === 2 && !resultUrl && Date.now() - endedAt < LATEST_ADDRESS_MS)
}

/** Newest first. */
export const taskTime = ({ createTime, updateTime }: CloneTask): number =>
  Date.parse(createTime) || Date.parse(updateTime ?? '') || 0

/** 0 or less when the estimate has passed, or when there is none. */
export function taskRemainingMs(task: CloneTask, now: number): number {
  const start = taskTime(task)
  return start && start + Math.max(1, task.duration || 1) * WORK_MS - now
}

export function taskTimeParts({ createTime }: CloneTask): { date: string; clock?: string } {
  const time = new Date(createTime)
  if (Number.isNaN(time.getTime())) return { date: translate('aiFilm.status.justNow') }
  return {
    date: [time.getMonth() + 1, time.getDate()].map(twoDigits).join('/'),
    clock: [time.getHours(), time.getMinutes()].map(twoDigits).join(':'),
  }
}

/** Only what really is a picture: some covers are videos. */
export function taskCoverImage({ coverUrl, media }: CloneTask): string | undefined {
  const cover = coverUrl || media?.find(({ slotCode }) => slotCode === 'source_video')?.file?.coverUrl || ''
  const [path = ''] = cover.split(/[?#]/)
  return cover.startsWith('data:image/') || PICTURE.test(path.toLowerCase()) ? cover : undefined
}

/** What a film of this shape will measure. */
export function resultPixelSize(resolution: string, ratio: string): { width: number; height: number } {
  const base = Number(resolution.replace(/\D/g, '')) || USUAL_SHORT_SIDE
  const [across = Number.NaN, down = Number.NaN] = (ratio === 'adaptive' ? '9:16' : ratio).split(':').map(Number)
  if (!(across > 0 && down > 0) || across === down) return { width: base, height: base }
  return across < down
    ? { width: base, height: Math.round((base * down) / across) }
    : { width: Math.round((base * across) / down), height: base }
}
