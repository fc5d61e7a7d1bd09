/** What a forced answer does instead of, or to, the usual one. Fields may be combined. */
export interface ForcedAnswer {
  /** Waits before anything else happens: so long, or for this. */
  delayMs?: number
  until?: Promise<unknown>
  /** The connection breaks after so many bytes of the answer's body; 0 breaks it before any answer. */
  cutAfterBytes?: number
  /** HTTP status; the usual answer goes out under it unless `body` is given. */
  status?: number
  /** Sent as it stands in place of the usual answer: an HTML page, or nothing at all. */
  body?: string
  /** A refusal by the service. */
  refuse?: { code: number; msg?: string }
  /** Changes the data of the usual answer: drops a credential, refuses a text. */
  // biome-ignore lint/suspicious/noExplicitAny: data of every path
  change?: (data: any, query: URLSearchParams) => unknown
}
export interface Force {
  /** The whole path without its query, or a pattern for it; objects of the storage count too. */
  path: string | RegExp
  method?: string
  answer: ForcedAnswer
  /** How many calls get it; 1 when left out. */
  times?: number
}

export class Faults {
  #forced: (Force & { left: number })[] = []

  add(force: Force): void {
    this.#forced.push({ ...force, left: force.times ?? 1 })
  }

  take(method: string, path: string): ForcedAnswer {
    const force = this.#forced.find(
      (entry) =>
        (entry.method ?? method) === method &&
        (typeof entry.path === 'string' ? entry.path === path : entry.path.test(path)),
    )
    if (!force) return {}
    force.left -= 1
    if (force.left <= 0) this.#forced = this.#forced.filter((entry) => entry !== force)
    return force.answer
  }
}

/** A line that all transfers share. Without a limit it costs nothing. */
export class Line {
  bytesPerSecond = Number.POSITIVE_INFINITY
  #freeAt = 0

  async carry(bytes: number): Promise<void> {
    if (!Number.isFinite(this.bytesPerSecond)) return
    const now = performance.now()
    this.#freeAt = Math.max(now, this.#freeAt) + (bytes / this.bytesPerSecond) * 1000
    const wait = this.#freeAt - now
    if (wait > 1) await new Promise((resolve) => setTimeout(resolve, wait))
  }
}
