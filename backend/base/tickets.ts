import { randomUUID } from 'node:crypto'

/** Things that are good for a while under a code that can't be guessed. */
export class Tickets<T> {
  readonly #entries = new Map<string, { value: T; until: number }>()
  readonly #validMs: number

  constructor(minutes: number) {
    this.#validMs = minutes * 60_000
  }

  issue(value: T): string {
    const now = Date.now()
    for (const [code, { until }] of this.#entries) if (until < now) this.#entries.delete(code)
    const code = randomUUID()
    this.#entries.set(code, { value, until: now + this.#validMs })
    return code
  }
  look(code: string): T | undefined {
    const entry = this.#entries.get(code)
    return entry && entry.until >= Date.now() ? entry.value : undefined
  }
  /** Serves once. */
  take(code: string): T | undefined {
    const value = this.look(code)
    this.#entries.delete(code)
    return value
  }
}
