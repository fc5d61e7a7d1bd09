export const clamp = (value: number, min: number, max: number): number => Math.min(Math.max(value, min), max)

export const finiteOr = (value: unknown, fallback: number): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : fallback

/** A number, or a text that reads as one; blank texts and everything else give nothing. */
export function toFiniteNumber(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

/** Of times, dates and numbered names. */
export const twoDigits = (value: number): string => String(value).padStart(2, '0')
