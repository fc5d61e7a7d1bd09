import { findCopy, type SoughtFile } from './ended-addresses'
import { LATER_TRIES_MS, RETRY_DELAYS_MS } from './media-failure'

/** Hidden pages are kept for hours, and what they show rests. */
export const isResting = (element: Element): boolean => !!element.closest<HTMLElement>('.page-keepalive')?.hidden

/** When a file that could not be opened is asked for again: as long as its element is in use, since the film will have it. */
export class Retries {
  #count = 0
  #timer = 0

  constructor(
    readonly element: Element,
    readonly tryAgain: () => void,
  ) {}

  /** It has failed. Answers whether it may still come soon, so that nobody need hear of it. */
  plan(file: SoughtFile): boolean {
    const delay = RETRY_DELAYS_MS[this.#count++]
    this.#wait(delay ?? LATER_TRIES_MS)
    if (delay === undefined) void findCopy(file).then((isFound) => isFound && this.hasten())
    return delay !== undefined
  }

  /** There is new hope, or somebody waits for it now. Does nothing where no try is planned. */
  hasten(): void {
    if (!this.#timer) return
    this.#stop()
    this.tryAgain()
  }

  /** It is there, or nobody wants it any more. */
  end(): void {
    this.#stop()
    this.#count = 0
  }

  #stop(): void {
    clearTimeout(this.#timer)
    this.#timer = 0
  }

  #wait(milliseconds: number): void {
    this.#stop()
    const goOn = () => (isResting(this.element) ? this.#wait(LATER_TRIES_MS) : this.hasten())
    this.#timer = window.setTimeout(goOn, milliseconds)
  }
}
