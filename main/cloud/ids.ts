import { defaultError } from '../../common/errors'

/** Pages may send ids as text. */
export function positiveId(value: unknown, refusal: string): number {
  const id = Number(value)
  if (!Number.isSafeInteger(id) || id <= 0) throw defaultError(refusal)
  return id
}

/** Each once, in the order given. */
export const distinctIds = (ids: unknown): number[] => [...new Set(Array.isArray(ids) ? ids.map(Number) : [])]

/** As `distinctIds`; an empty list and an id that is none are refused with these texts. */
export function requireIds(ids: unknown, emptyText: string, wrongText: string): number[] {
  const distinct = distinctIds(ids)
  if (!distinct.length) throw defaultError(emptyText)
  return distinct.map((id) => positiveId(id, wrongText))
}
