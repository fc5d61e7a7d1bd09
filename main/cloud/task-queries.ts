// Lists of AI tasks, pictures and replicated films alike: what narrows them, and what is done to several at once.
import { requireIds } from './ids'

/** A filter counts only with a value above 0. */
export const aboveZero = (value: unknown): number | undefined => (Number(value) > 0 ? Number(value) : undefined)
export const onlyBoolean = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined)

interface TaskFilters {
  projectId?: number
  recycled?: boolean
  sortField?: 'createTime' | 'updateTime'
}
export const taskFilters = ({ projectId, recycled, sortField }: TaskFilters): TaskFilters => ({
  projectId: aboveZero(projectId),
  recycled: onlyBoolean(recycled),
  sortField: sortField === 'createTime' || sortField === 'updateTime' ? sortField : undefined,
})

export const NO_TASK = '任务 id 无效'
/** `verb` says in the refusal what was to be done to them. */
export const chosenTasks = (verb: '删除' | '还原' | '彻底删除', ids: unknown): { ids: number[] } => ({
  ids: requireIds(ids, `请选择要${verb}的任务`, NO_TASK),
})
