import { clamp, toFiniteNumber } from '../../../common/numbers'
import type { Fields } from '../../../common/values'

/** What a stored value means, or nothing when it means none. */
export type FieldReader = (value: unknown) => unknown

export const text: FieldReader = (value) => (typeof value === 'string' ? value : undefined)
export const flag: FieldReader = (value) => (typeof value === 'boolean' ? value : undefined)
export const number: FieldReader = toFiniteNumber
export const texts: FieldReader = (value) =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : undefined

export const within =
  (min: number, max: number): FieldReader =>
  (value) => {
    const found = toFiniteNumber(value)
    return found === undefined ? undefined : clamp(found, min, max)
  }

export const oneOf =
  (...values: readonly string[]): FieldReader =>
  (value) =>
    values.includes(value as string) ? value : undefined

/** Whole ticks from 0 on. */
export function readTicks(value: unknown): number | undefined {
  const ticks = toFiniteNumber(value)
  return ticks === undefined ? undefined : Math.max(0, Math.round(ticks))
}

export type FieldReaders = ReadonlyMap<string, FieldReader>
export const readersOf = <T>(readers: { [K in keyof T]?: FieldReader }): FieldReaders =>
  new Map(Object.entries(readers) as [string, FieldReader][])

/** Fields without a usable value go; fields that have no reader stay as they are. */
export function readFields(stored: Fields, readers: FieldReaders): Fields {
  const fields: Fields = {}
  for (const field of Object.keys(stored)) {
    const reader = readers.get(field)
    const value = reader ? reader(stored[field]) : stored[field]
    if (value !== undefined) fields[field] = value
  }
  return fields
}
