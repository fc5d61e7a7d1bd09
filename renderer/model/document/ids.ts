let clock: () => number = Date.now
let last = 0

/** Milliseconds for the ids that a command makes: rises with every call, so that two commands within one millisecond never share an id. */
export function idStamp(): number {
  last = Math.max(last + 1, Math.floor(clock()))
  return last
}

/** For tests; without a clock the real one runs again. */
export function setIdClock(replacement: () => number = Date.now): void {
  clock = replacement
  last = 0
}

/** The base with "-" and the smallest number from 2 on that is not taken. */
export function numberedId(base: string, taken: ReadonlySet<string>): string {
  let count = 2
  while (taken.has(`${base}-${count}`)) count++
  return `${base}-${count}`
}

/** The base itself as long as it is not taken, then numbered. */
export const freeId = (base: string, taken: ReadonlySet<string>): string =>
  taken.has(base) ? numberedId(base, taken) : base
