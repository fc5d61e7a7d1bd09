// A media element that is in step with the clock from its first picture or sound on. No element moves at once after play(),
// so each one is started earlier by as much as it will lag.

import { clamp } from '../../../common/numbers'

/** Nobody hears it, yet the browser plays it like any sound. Unmuting a running video would stop its picture for a moment. */
export const UNHEARD = 0.0001

/** How late an element is shows only after it has run for a while. */
const SETTLED_MS = 300
/** How far ahead a start is planned: longer than the pause between two steps of the clock. */
const PLAN_MS = 250
const FIRST_GUESS_MS = { muted: 70, sounding: 80 }
const LONGEST_LAG_MS = 500
/** An element that missed its start goes a little ahead and waits there; farther each time that this was not enough. */
const TOO_LATE_MS = 100
const AHEAD_SECONDS = 0.25
const FARTHEST_AHEAD_SECONDS = 2
const PLACE_TOLERANCE_SECONDS = 0.015
/** Cuts are told in whole milliseconds, a little before the picture that they mean: the one before would show. */
export const INTO_PICTURE_SECONDS = 0.004
/** Browsers show a running video's pictures up to two steps of the screen ahead of its time. */
const BEFORE_PLACE_SECONDS = 0.04
/** A stop is planned no sooner: the speed may still change. */
const PLAN_STOP_SECONDS = 0.1
/** Small distances are made up by playing a little faster or slower: a seek would be heard and seen. */
const NUDGE = { least: 0.03, most: 0.06 }
/** Slow clips show each picture for longer: one that comes a little early is not noticed, one that comes late is. */
const EARLY_AT_HALF_SPEED_MS = 20
const SEEK_BEYOND_SECONDS = 0.5

const usualRate = (1).toFixed(1)
/** Of the last starts on this machine, by kind of element and speed. */
const lags = new Map<string, number>()

const playbackRateOf = (speed: number): number => Math.min(16, Math.max(0.0625, speed))

export class TimedMedia<Element extends HTMLMediaElement = HTMLMediaElement> {
  #timer = 0
  #start: { at: number; from: number } | undefined
  /** A place to go to as soon as the file is open: asked for any sooner, it comes later. */
  #awaited: number | undefined
  #aheadSeconds = AHEAD_SECONDS

  constructor(readonly element: Element) {
    element.addEventListener('loadedmetadata', () => this.#awaited !== undefined && this.#seek(this.#awaited))
  }

  /** There is something to show or to hear, and it is what was asked for. */
  get isReady(): boolean {
    const { seeking, readyState } = this.element
    return this.#awaited === undefined && !seeking && readyState >= HTMLMediaElement.HAVE_CURRENT_DATA
  }

  get lagMs(): number {
    const kind = this.element.muted ? 'muted' : 'sounding'
    return lags.get(this.#kind) ?? lags.get(`${kind} ${usualRate}`) ?? FIRST_GUESS_MS[kind]
  }

  get #kind(): string {
    return `${this.element.muted ? 'muted' : 'sounding'} ${this.element.playbackRate.toFixed(1)}`
  }

  open(file: string, speed: number): void {
    this.stop()
    // A new file sets the rate back to this one.
    this.element.defaultPlaybackRate = playbackRateOf(speed)
    // An address that failed is asked for again only when it is set anew.
    if (this.element.getAttribute('src') !== file || this.element.error) this.element.src = file
    this.#setRate(speed)
  }

  isAt(seconds: number): boolean {
    const place = this.#awaited ?? this.element.currentTime
    return Math.abs(place - seconds) <= PLACE_TOLERANCE_SECONDS
  }

  /** Puts the element to a place in its file, where it waits. */
  waitAt(seconds: number): void {
    this.stop()
    if (!this.isAt(seconds)) this.#seek(seconds)
  }

  /**
   * Belongs into every step of a running clock. `position` is where the clip is in its file now: before the element's place
   * as long as the clip has yet to begin.
   */
  run(position: number, speed: number, tolerance: number): void {
    // An element that has ended would begin again at 0.
    if (this.element.ended || !this.isReady) return
    const behind = position - this.element.currentTime
    if (this.element.paused) this.#planStart(behind, position, speed)
    else if (this.#hasSettled(speed)) this.#correct(behind, position, speed, tolerance)
  }

  /** Belongs in front of `run`. The element stops on its last picture before this place; answers whether it stands there. */
  holdBefore(seconds: number): boolean {
    const { currentTime, paused, playbackRate } = this.element
    const left = (seconds - currentTime) / playbackRate - BEFORE_PLACE_SECONDS
    if (paused) return left < BEFORE_PLACE_SECONDS
    if (left < PLAN_STOP_SECONDS) this.#timer ||= window.setTimeout(() => this.stop(), Math.max(0, left * 1000))
    return left <= 0
  }

  stop(): void {
    clearTimeout(this.#timer)
    this.#timer = 0
    this.#start = undefined
    if (!this.element.paused) this.element.pause()
  }

  /** Frees the decoder: an element that is only forgotten keeps it for a long time. */
  close(): void {
    this.stop()
    this.#awaited = undefined
    this.element.removeAttribute('src')
    this.element.load()
  }

  #seek(seconds: number): void {
    const isOpen = this.element.readyState >= HTMLMediaElement.HAVE_METADATA
    this.#awaited = isOpen ? undefined : seconds
    if (isOpen) this.element.currentTime = seconds + INTO_PICTURE_SECONDS
  }

  #setRate(speed: number): void {
    const rate = playbackRateOf(speed)
    if (this.element.playbackRate !== rate) this.element.playbackRate = rate
  }

  #planStart(behind: number, position: number, speed: number): void {
    if (this.#timer) return
    this.#setRate(speed)
    const earlyMs = Math.max(0, Math.min(1, 1 / speed - 1)) * EARLY_AT_HALF_SPEED_MS
    const waitMs = (-behind / speed) * 1000 - this.lagMs - earlyMs
    if (waitMs < -TOO_LATE_MS) {
      this.#seek(position + this.#aheadSeconds * speed)
      this.#aheadSeconds = Math.min(FARTHEST_AHEAD_SECONDS, 2 * this.#aheadSeconds)
    } else if (waitMs < PLAN_MS) this.#timer = window.setTimeout(() => this.#play(), Math.max(0, waitMs))
  }

  #play(): void {
    this.#timer = 0
    this.#aheadSeconds = AHEAD_SECONDS
    this.#start = { at: performance.now(), from: this.element.currentTime }
    this.element.play().catch((error: unknown) => {
      // A pause soon afterwards interrupts the start, and a broken file reports itself.
      if (!(error instanceof DOMException && /AbortError|NotSupportedError/.test(error.name))) console.warn(error)
    })
  }

  #hasSettled(speed: number): boolean {
    if (!this.#start) return true
    const ranMs = performance.now() - this.#start.at
    if (ranMs < SETTLED_MS) return false
    const lag = ranMs - ((this.element.currentTime - this.#start.from) / speed) * 1000
    const real = Math.min(LONGEST_LAG_MS, Math.max(0, lag))
    const known = lags.get(this.#kind) ?? real
    // A picture that comes too late stands still at the cut; one that comes a little early is not noticed.
    const isPicture = this.element instanceof HTMLVideoElement
    lags.set(this.#kind, isPicture && real > known ? real : (known + real) / 2)
    this.#start = undefined
    return true
  }

  #correct(behind: number, position: number, speed: number, tolerance: number): void {
    if (Math.abs(behind) > SEEK_BEYOND_SECONDS * Math.max(1, speed)) {
      this.waitAt(position + AHEAD_SECONDS * speed)
      return
    }
    // Each change of the rate costs some 20 ms, so a correction goes on until little is left.
    const isCorrecting = this.element.playbackRate !== playbackRateOf(speed)
    const allowed = isCorrecting ? tolerance / 4 : tolerance
    const nudge = Math.sign(behind) * clamp(Math.abs(behind), NUDGE.least, NUDGE.most)
    this.#setRate(Math.abs(behind) > allowed ? speed * (1 + nudge) : speed)
  }
}
