import type { Playable } from '../../../playback/controls/playable'
import { Clock } from '../../../playback/engine/clock'
import { TimedMedia } from '../../../playback/engine/timed-media'
import { FilmSounds } from './film-sounds'
import type { AudioTrack } from './result-tracks'

const EVENTS = ['canplay', 'durationchange', 'error', 'seeked']
const TOLERANCE_SECONDS = 0.04
/** A picture that is missing for less is not worth a stop. */
const BUFFERING_MS = 180

const lengthOf = ({ duration }: HTMLVideoElement): number => (Number.isFinite(duration) ? duration : 0)
const isStarved = ({ element }: TimedMedia): boolean =>
  !element.ended && element.readyState < HTMLMediaElement.HAVE_FUTURE_DATA

/** One film or two beside each other, with sounds of their own, on one clock. The shortest film ends all. */
export class FilmsInStep implements Playable {
  readonly #clock: Clock
  readonly #sounds = new FilmSounds()
  readonly #listeners = new Set<() => void>()
  #films: readonly TimedMedia<HTMLVideoElement>[] = []
  #wantsPlay = false
  #starvedSince = 0

  /** `onEnd` tells of an end that nobody asked for. */
  constructor(onEnd?: () => void) {
    this.#clock = new Clock(
      () => this.#step(),
      () => {
        this.pause()
        onEnd?.()
      },
    )
  }

  /** Plays, or will as soon as there is something to show. */
  get isPlaying(): boolean {
    return this.#wantsPlay
  }

  get time(): number {
    return this.#clock.time
  }

  get duration(): number {
    return this.#clock.duration
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Answers how to let the elements go. */
  attach(...videos: readonly HTMLVideoElement[]): () => void {
    this.#films = videos.map((video) => new TimedMedia(video))
    const events = new AbortController()
    for (const video of videos) for (const event of EVENTS) video.addEventListener(event, this.#consider, events)
    this.#consider()
    return () => {
      events.abort()
      this.pause()
      this.#sounds.close()
      this.#films = []
    }
  }

  setTracks(tracks: readonly AudioTrack[], muted: boolean): void {
    this.#sounds.load(tracks, muted)
    this.#follow()
  }

  play(): void {
    if (this.#wantsPlay) return
    this.#wantsPlay = true
    if (this.time >= this.duration) this.seek(0)
    else this.#consider()
  }

  pause(): void {
    this.#wantsPlay = false
    this.#clock.stop()
    this.#rest()
  }

  toggle(): void {
    if (this.#wantsPlay) this.pause()
    else this.play()
  }

  /** What plays goes on from there. */
  seek(seconds: number): void {
    this.#clock.seek(seconds)
    this.#consider()
  }

  /** Without those that can't be opened; they may come back. */
  get #playable(): readonly TimedMedia<HTMLVideoElement>[] {
    return this.#films.filter(({ element }) => !element.error)
  }

  /** Something about the films has changed: their length, or whether they are there. */
  #consider = () => {
    const playable = this.#playable
    const lengths = playable.map(({ element }) => lengthOf(element)).filter((length) => length > 0)
    if (lengths.length) {
      // It stands on its last picture, and begins anew when it is played again.
      this.#clock.loopStart = Math.min(...lengths)
      this.#clock.duration = this.#clock.loopStart
    }
    const isReady = lengths.length > 0 && playable.every((film) => film.isReady && !isStarved(film))
    if (this.#wantsPlay && isReady)
      this.#clock.start(Math.max(this.#sounds.lagMs, ...playable.map(({ lagMs }) => lagMs)))
    this.#tell()
  }

  #step(): void {
    this.#follow()
    if (this.#clock.isRunning && this.#isMissing()) {
      this.#clock.stop()
      this.#rest()
    }
    this.#tell()
  }

  #follow(): void {
    const { running, isRunning } = this.#clock
    for (const film of this.#films)
      if (isRunning) film.run(running, 1, TOLERANCE_SECONDS)
      else film.waitAt(running)
    this.#sounds.update(running, isRunning)
  }

  #isMissing(): boolean {
    const playable = this.#playable
    if (playable.length && !playable.some(isStarved)) this.#starvedSince = 0
    else this.#starvedSince ||= performance.now()
    return this.#starvedSince > 0 && performance.now() - this.#starvedSince > BUFFERING_MS
  }

  #rest(): void {
    this.#starvedSince = 0
    for (const film of this.#films) film.stop()
    this.#sounds.stop()
    this.#tell()
  }

  #tell(): void {
    for (const listener of this.#listeners) listener()
  }
}
