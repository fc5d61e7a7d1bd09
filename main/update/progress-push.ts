import { clamp } from '../../common/numbers'
import type { UpdateProgressPayload } from '../../common/records/core'

const PAUSE_MS = 300

/** Tells how far a download is: every so often, when a whole percent was gained, and at the end. */
export class ProgressPush {
  #lastAt = 0
  #lastPercent = -1

  constructor(private readonly push: (progress: UpdateProgressPayload) => void) {}

  reset(): void {
    this.#lastAt = 0
    this.#lastPercent = -1
  }

  readonly report = (transferred: number, total: number, isLast = false): void => {
    const percent = total ? clamp((transferred / total) * 100, 0, 100) : 0
    const now = Date.now()
    if (!isLast && now - this.#lastAt < PAUSE_MS && Math.abs(percent - this.#lastPercent) < 1) return
    this.#lastAt = now
    this.#lastPercent = percent
    this.push({ percent: Math.round(percent * 10) / 10, transferred, total })
  }
}
