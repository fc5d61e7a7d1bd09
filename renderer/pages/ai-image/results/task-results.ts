// How tasks and their pictures are read for the page.
import { twoDigits } from '../../../../common/numbers'
import type { ImageGenResult, ImageGenTask } from '../../../../common/records/image-gen'
import { AI_IMAGE_SIZES } from '../codes'

export const TASK_STATUS = { queued: 0, running: 1, done: 2, failed: 3 } as const
const RESULT_STATUS = { waiting: 0, done: 2, failed: 3 } as const

const TEXT_ADJUST_IMAGE_TYPE = '修改图片文字'
export const isTextAdjustTask = ({ textEdit, imageType }: ImageGenTask): boolean =>
  typeof textEdit === 'boolean' ? textEdit : imageType === TEXT_ADJUST_IMAGE_TYPE
/** Made from an earlier result. */
export const isModifyTask = ({ textEdit, aiEdit }: ImageGenTask): boolean => textEdit === true || aiEdit === true

export const isReadyResult = ({ status, url }: ImageGenResult): boolean => status === RESULT_STATUS.done && url !== ''
export const isFailedResult = ({ status }: ImageGenResult): boolean => status === RESULT_STATUS.failed

const waitingResult = (index: number, status: number = RESULT_STATUS.waiting): ImageGenResult => ({
  index,
  status,
  statusLabel: '',
  ossKey: '',
  url: '',
})

/** The results in their order; places for those to come while there are none. */
export function resultSlotsOf({ results, generateCount, taskStatus }: ImageGenTask, isOnePlace = false) {
  if (results?.length)
    return results
      .map((result) => ({ ...result, index: result.index ?? 0, status: result.status ?? 0, url: result.url ?? '' }))
      .sort((a, b) => a.index - b.index)
  const status = taskStatus === TASK_STATUS.failed ? RESULT_STATUS.failed : RESULT_STATUS.waiting
  const places = isOnePlace ? 1 : Math.max(1, generateCount || 1)
  return Array.from({ length: places }, (_, index) => waitingResult(index, status))
}

/** The shape that was asked for in pixels, as a CSS ratio. */
export function replaceResultRatio({ replicateSize = '' }: ImageGenTask): string | undefined {
  const [, width, height] = /^\s*(\d+)\s*[*x×]\s*(\d+)\s*$/i.exec(replicateSize) ?? []
  return Number(width) > 0 && Number(height) > 0 ? `${width} / ${height}` : undefined
}

export const historyResultRatio = (task: ImageGenTask): string =>
  replaceResultRatio(task) ?? (AI_IMAGE_SIZES[task.sizeCode as 0 | 1 | 2] ?? AI_IMAGE_SIZES[0]).ratio

/** What a user can tell the support about a task. */
export function aiImageTaskCode({ id, createTime }: Pick<ImageGenTask, 'id' | 'createTime'>): string {
  const time = new Date(createTime)
  if (Number.isNaN(time.getTime())) return `TC${id}`
  const parts = [time.getMonth() + 1, time.getDate(), time.getHours(), time.getMinutes(), time.getSeconds()]
  const digits = parts.map(twoDigits).join('')
  return `TC${time.getFullYear()}${digits}${String(id).padStart(8, '0')}`
}

/** Tasks that were created together, oldest first, in the order of the list. */
export function groupTasks(tasks: readonly ImageGenTask[]): { key: string; tasks: ImageGenTask[] }[] {
  const groups = new Map<string, ImageGenTask[]>()
  for (const task of tasks) {
    const key = task.batchId || `single-${task.id}`
    groups.set(key, [...(groups.get(key) ?? []), task])
  }
  return [...groups].map(([key, group]) => ({ key, tasks: group.sort((a, b) => a.id - b.id) }))
}

/** Tasks that are as they were keep their identity, so that their pictures are not drawn again. */
export function keepUnchanged(before: readonly ImageGenTask[], now: readonly ImageGenTask[]): readonly ImageGenTask[] {
  const known = new Map(before.map((task) => [task.id, task]))
  const kept = now.map((task) => {
    const old = known.get(task.id)
    return old && JSON.stringify(old) === JSON.stringify(task) ? old : task
  })
  return kept.length === before.length && kept.every((task, index) => task === before[index]) ? before : kept
}

/** The words on a picture that the user has changed; one that is emptied is to go. */
export function diffResultTexts(read: readonly string[], edited: readonly string[]): { from: string; to: string }[] {
  return read
    .map((text, index) => ({ from: text.trim(), to: (edited[index] ?? '').trim() }))
    .filter(({ from, to }) => from && from !== to)
}
