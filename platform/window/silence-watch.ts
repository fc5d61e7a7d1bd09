import type { ConnectedPage } from '../server/connected-page'
import { Signal } from '../signal'

/** Tests have less patience. */
export const silence = { askEveryMs: 2000, limitMs: 10_000 }
export const ALIVE = 'platform:alive'

/** Tells when the page does not answer any more. The browser says nothing of it, and holds the window's close back. */
export class SilenceWatch {
  readonly #silent = new Signal()
  readonly #timer: NodeJS.Timeout
  #answeredAt = performance.now()
  #askedAt = performance.now()

  constructor(private readonly page: ConnectedPage) {
    this.#timer = setInterval(() => this.#ask(), silence.askEveryMs).unref()
  }

  onSilent(listener: () => void) {
    this.#silent.on(listener)
  }
  /** To be called for each answer. */
  answered = () => {
    this.#answeredAt = performance.now()
  }
  end() {
    clearInterval(this.#timer)
  }

  #ask() {
    const now = performance.now()
    // This process itself stood still, or the computer slept: the page had no chance to answer.
    const wasAsleep = now - this.#askedAt > 2 * silence.askEveryMs
    this.#askedAt = now
    if (wasAsleep || !this.page.isConnected()) this.#answeredAt = now
    if (now - this.#answeredAt > silence.limitMs) {
      this.#answeredAt = now
      this.#silent.emit()
    }
    this.page.send(ALIVE)
  }
}
