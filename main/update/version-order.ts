/**
 * Compares versions place by place as whole numbers, with missing or unreadable parts as 0, so
 * 1.10 is newer than 1.9, and 1.2 equals 1.2.0-beta.
 */
const numbersOf = (version: string): number[] =>
  (version.trim().split(/[+-]/)[0] ?? '').split('.').map((part) => Number.parseInt(part, 10) || 0)

/** Compares by numbers; what follows "+" or "-" does not count. */
export function isNewerVersion(remote: string, local: string): boolean {
  const [newer, older] = [numbersOf(remote), numbersOf(local)]
  const places = Math.max(newer.length, older.length)
  for (let place = 0; place < places; place++) {
    const difference = (newer[place] ?? 0) - (older[place] ?? 0)
    if (difference) return difference > 0
  }
  return false
}
