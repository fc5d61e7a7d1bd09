import type { Playable } from './playable'

const EVENTS = ['play', 'pause', 'ended', 'timeupdate', 'durationchange', 'seeked', 'emptied', 'error']

/** One file that plays by itself, such as a stream or a material. */
export class MediaPlayable implements Playable {
  #element: HTMLMediaElement | undefined
  #frame = 0
  readonly #listeners = new Set<() => void>()

  get time(): number {
    return this.#element?.currentTime ?? 0
  }

  get duration(): number {
    const { duration = 0 } = this.#element ?? {}
    return Number.isFinite(duration) ? duration : 0
  }

  get isPlaying(): boolean {
    return !!this.#element && !this.#element.paused && !this.#element.ended
  }

  get hasFailed(): boolean {
    return !!this.#element?.error
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Answers how to let the element go, which then plays no more. */
  attach(element: HTMLMediaElement): () => void {
    this.#element = element
    const events = new AbortController()
    for (const event of EVENTS) element.addEventListener(event, this.#tell, events)
    return () => {
      events.abort()
      cancelAnimationFrame(this.#frame)
      element.pause()
      this.#element = undefined
      this.#tell()
    }
  }

  play(): void {
    // A file that could not be opened is asked for again.
    if (this.hasFailed) this.#element?.load()
    // A refused start leaves everything as it is, and says so by its state.
    this.#element?.play().catch(() => this.#tell())
  }

  pause(): void {
    this.#element?.pause()
  }

  toggle(): void {
    if (this.isPlaying) this.pause()
    else this.play()
  }

  seek(seconds: number): void {
    if (this.#element) this.#element.currentTime = Math.max(0, Math.min(seconds, this.duration || seconds))
    this.#tell()
  }

  /** Media tell their time only four times a second. */
  #tell = () => {
    cancelAnimationFrame(this.#frame)
    if (this.isPlaying) this.#frame = requestAnimationFrame(this.#tell)
    for (const listener of this.#listeners) listener()
  }
}
