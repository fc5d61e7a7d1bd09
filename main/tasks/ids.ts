import { defaultError } from '../../common/errors'
import { distinctIds, positiveId } from '../cloud/ids'

const NO_TASK = 'taskId 无效'
export const taskIdOf = (value: unknown): number => positiveId(value, NO_TASK)

/** Each once; an empty list and an id that is none are refused with these texts. */
export function requireIds(ids: unknown, emptyText: string, wrongText = NO_TASK): number[] {
  const distinct = distinctIds(ids)
  if (!distinct.length) throw defaultError(emptyText)
  return distinct.map((id) => positiveId(id, wrongText))
}

/** A filter counts only with a value above 0. */
export const aboveZero = (value: unknown): number | undefined => (Number(value) > 0 ? Number(value) : undefined)
export const onlyBoolean = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined)
