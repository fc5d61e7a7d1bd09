import { defaultError } from '../../common/errors'

/** Pages may send ids as text. */
export function positiveId(value: unknown, refusal: string): number {
  const id = Number(value)
  if (!Number.isSafeInteger(id) || id <= 0) throw defaultError(refusal)
  return id
}

/** Each once, in the order given. */
export const distinctIds = (ids: unknown): number[] => [...new Set(Array.isArray(ids) ? ids.map(Number) : [])]
