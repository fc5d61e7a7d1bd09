import { positiveId, requireIds } from '../cloud/ids'

const NO_TASK = 'taskId 无效'
export const taskIdOf = (value: unknown): number => positiveId(value, NO_TASK)
export const taskIdsOf = (ids: unknown, emptyText: string): number[] => requireIds(ids, emptyText, NO_TASK)
