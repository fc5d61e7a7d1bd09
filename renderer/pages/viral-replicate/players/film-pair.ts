import { clamp } from '../../../../common/numbers'
import type { Playable } from '../../../playback/controls/playable'
import { TimedMedia } from '../../../playback/engine/timed-media'
import { isRunning } from './film-sounds'

const EVENTS = ['canplay', 'ended', 'error', 'loadedmetadata', 'seeked', 'timeupdate']
const END_SECONDS = 0.05
const TOLERANCE_SECONDS = 0.04

const lengthOf = ({ duration }: HTMLVideoElement): number => (Number.isFinite(duration) ? duration : 0)

/** Two films on one clock: the shorter one leads, the other keeps beside it, and both end together. */
export class FilmPair implements Playable {
  #films: readonly [TimedMedia<HTMLVideoElement>, TimedMedia<HTMLVideoElement>] | undefined
  #isPlaying = false
  #frame = 0
  readonly #listeners = new Set<() => void>()

  get isPlaying(): boolean {
    return this.#isPlaying
  }

  get duration(): number {
    const lengths = this.#films?.map(({ element }) => lengthOf(element)).filter((length) => length > 0) ?? []
    return lengths.length ? Math.min(...lengths) : 0
  }

  get time(): number {
    const [leader] = this.#inOrder()
    return leader ? Math.min(leader.element.currentTime, this.duration || Number.POSITIVE_INFINITY) : 0
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Answers how to let both elements go. */
  attach(source: HTMLVideoElement, result: HTMLVideoElement): () => void {
    this.#films = [new TimedMedia(source), new TimedMedia(result)]
    const events = new AbortController()
    for (const film of [source, result]) for (const event of EVENTS) film.addEventListener(event, this.#step, events)
    return () => {
      events.abort()
      this.pause()
      this.#films = undefined
    }
  }

  play(): void {
    if (this.#isPlaying) return
    if (this.duration > 0 && this.time >= this.duration - END_SECONDS) this.seek(0)
    this.#isPlaying = true
    this.#step()
  }

  pause(): void {
    this.#isPlaying = false
    for (const film of this.#films ?? []) film.stop()
    this.#step()
  }

  toggle(): void {
    if (this.#isPlaying) this.pause()
    else this.play()
  }

  seek(seconds: number): void {
    const time = clamp(seconds, 0, this.duration || Number.POSITIVE_INFINITY)
    for (const { element } of this.#films ?? []) element.currentTime = time
    this.#step()
  }

  /** The leading film first. */
  #inOrder(): readonly TimedMedia<HTMLVideoElement>[] {
    if (!this.#films) return []
    const [source, result] = this.#films
    const [sourceLength, resultLength] = [lengthOf(source.element), lengthOf(result.element)]
    const resultLeads = resultLength > 0 && (!sourceLength || resultLength < sourceLength)
    return resultLeads ? [result, source] : [source, result]
  }

  /** Media tell their time only four times a second. */
  #step = () => {
    cancelAnimationFrame(this.#frame)
    const [leader, other] = this.#inOrder()
    if (leader && other && this.#isPlaying) {
      this.#frame = requestAnimationFrame(this.#step)
      this.#keepTogether(leader, other)
    }
    for (const listener of this.#listeners) listener()
  }

  #keepTogether(leader: TimedMedia<HTMLVideoElement>, other: TimedMedia<HTMLVideoElement>): void {
    const { element } = leader
    if (this.duration > 0 && element.currentTime >= this.duration - END_SECONDS) {
      this.pause()
      return
    }
    // A film whose address is being tried again goes on as soon as it is there.
    if (element.paused && !element.error) element.play().catch(() => {})
    if (isRunning(element)) other.run(element.currentTime, 1, TOLERANCE_SECONDS)
    else other.stop()
  }
}
