// The one time that picture, voice and music follow.
import { clamp } from '../../../common/numbers'
import { snapSecondsToFrame } from '../../../common/transitions'

const WATCH_MS = 200
/** Animation frames stop while a window is covered; after this long a timer moves the time instead. */
const STALL_MS = 250

export interface ClockReport {
  time: number
  /** By a seek, or from the end back to where playback begins; not by playing. */
  jumped: boolean
}

export class Clock {
  frameRate = 30
  /** Where the next run begins after the end. */
  loopStart = 0
  #duration = 0
  #time = 0
  #isRunning = false
  #startedAt = 0
  #startedFrom = 0
  #lastTick = 0
  #frame = 0
  #watch = 0

  constructor(
    readonly onTime: (report: ClockReport) => void,
    readonly onEnd: () => void,
  ) {}

  get isRunning(): boolean {
    return this.#isRunning
  }

  get time(): number {
    return this.#time
  }

  get duration(): number {
    return this.#duration
  }

  /** A film that gets shorter than the time it has reached is over. */
  set duration(seconds: number) {
    this.#duration = Math.max(0, seconds)
    if (this.#time <= this.#duration) return
    const wasRunning = this.#isRunning
    this.stop()
    this.#report(wasRunning ? 0 : this.#duration, true)
    if (wasRunning) this.onEnd()
  }

  /**
   * Where the run is at this very moment. While a start leads in it lies before `time`: that is how media know how long
   * they have to get going.
   */
  get running(): number {
    return this.#isRunning ? this.#startedFrom + (performance.now() - this.#startedAt) / 1000 : this.#time
  }

  /** The time stands still for `leadMs` first, since no media element moves at once. */
  start(leadMs = 0): void {
    if (this.#isRunning || this.#duration <= 0) return
    if (this.#time >= this.#duration - 0.001) this.#report(this.loopStart, true)
    this.#isRunning = true
    this.#startedFrom = this.#time
    this.#startedAt = performance.now() + leadMs
    this.#watch = window.setInterval(() => performance.now() - this.#lastTick > STALL_MS && this.#advance(), WATCH_MS)
    this.#tick()
  }

  stop(): void {
    this.#isRunning = false
    cancelAnimationFrame(this.#frame)
    clearInterval(this.#watch)
  }

  /** Stops, and stands on a whole frame. */
  seek(seconds: number): void {
    this.stop()
    this.#report(snapSecondsToFrame(seconds, this.frameRate), true)
  }

  #tick = () => {
    this.#frame = requestAnimationFrame(this.#tick)
    this.#advance()
  }

  #advance(): void {
    this.#lastTick = performance.now()
    const time = Math.max(this.#startedFrom, this.running)
    if (time < this.#duration) {
      this.#report(time, false)
      return
    }
    this.stop()
    this.#report(this.loopStart, true)
    this.onEnd()
  }

  #report(time: number, jumped: boolean): void {
    this.#time = clamp(time, 0, this.#duration)
    this.onTime({ time: this.#time, jumped })
  }
}
