// What is known of a value that came from outside.

export type Fields = Record<string, unknown>

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Without the blanks around it; empty for anything but a text. */
export const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')
