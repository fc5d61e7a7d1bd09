// How long a film that wants to play waits for what is missing.
import type { PictureSlot } from './picture-slot'

/** A picture that is missing for less is not worth a stop. */
const BUFFERING_MS = 180
/** A file that brings nothing for this long is passed over. */
const SILENT_LINE_MS = 8000
/** Sounds that are not there by then come in late. */
const SOUND_MS = 1500
const WATCH_MS = 250

export class Patience {
  #missingSince = 0
  #waitingSince = 0
  #watch = 0

  constructor(
    /** Called again and again while something is waited for. */
    readonly onCheck: () => void,
  ) {}

  get isWaiting(): boolean {
    return this.#waitingSince > 0
  }

  begin(): void {
    this.end()
    this.#waitingSince = performance.now()
    this.#watch = window.setInterval(this.onCheck, WATCH_MS)
  }

  end(): void {
    this.#missingSince = 0
    this.#waitingSince = 0
    clearInterval(this.#watch)
  }

  /** Whether a film that runs has to stop for its picture. */
  isOver(slot: PictureSlot): boolean {
    const isMissing = !slot.failure && (!slot.isReady || slot.isStarved)
    if (!isMissing) this.#missingSince = 0
    else this.#missingSince ||= performance.now()
    return isMissing && performance.now() - this.#missingSince > BUFFERING_MS
  }

  /** Whether a film that waits may run. A picture that never comes is given up here. */
  canGoOn(slot: PictureSlot | undefined, hasSounds: boolean): boolean {
    const now = performance.now()
    if (slot && !slot.isReady && !slot.failure) {
      if (now - Math.max(slot.heardAt, this.#waitingSince) > SILENT_LINE_MS) slot.giveUp()
      return false
    }
    return hasSounds || now - this.#waitingSince > SOUND_MS
  }
}
