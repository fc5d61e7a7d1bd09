import type { Playable } from '../controls/playable'
import { Clock } from '../engine/clock'
import { TimedMedia } from '../engine/timed-media'
import { type AudioTrack, FilmSounds } from './film-sounds'

const EVENTS = ['canplay', 'durationchange', 'error', 'seeked']
const TOLERANCE_SECONDS = 0.04
/** A picture that is missing for less is not worth a stop. */
const BUFFERING_MS = 180
/** A press on play this close before the end begins anew. */
const END_MARGIN_SECONDS = 0.05
/** A stretch rests on its own last picture: at its very end there may be the first one of what follows in the file. */
const LAST_PICTURE_SECONDS = 0.02
/** A film that joins others while they play waits for them this far ahead: it takes a while to get there. */
const AHEAD_SECONDS = 0.25

/** What is shown of a file; in seconds. */
export interface Stretch {
  start?: number
  /** Without it, all that follows. Where the file ends sooner, its last picture stays. */
  length?: number
  /** The others neither wait for this film nor end with it: it then stands on a picture. */
  isBeside?: boolean
}

interface ShownFilm extends Required<Stretch> {
  media: TimedMedia<HTMLVideoElement>
}

/** Without one of its own it is infinite until the file has told it. */
const lengthOf = ({ start, length, media }: ShownFilm): number =>
  length < Infinity ? length : (media.element.duration || Infinity) - start
const isStarved = ({ media: { element } }: ShownFilm): boolean =>
  !element.ended && element.readyState < HTMLMediaElement.HAVE_FUTURE_DATA

/** One film or several beside each other, with sounds of their own, on one clock. The shortest film ends all. */
export class FilmsInStep implements Playable {
  readonly #clock: Clock
  readonly #sounds = new FilmSounds()
  readonly #listeners = new Set<() => void>()
  readonly #films = new Set<ShownFilm>()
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
    // Files have frame rates of their own: a place is only rounded to milliseconds.
    this.#clock.frameRate = 1000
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

  /** None of the films that count can be opened. */
  get hasFailed(): boolean {
    return this.#films.size > 0 && !this.#leading.length
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Films may come and go while others play. Answers how to let this one go. */
  attach(video: HTMLVideoElement, { start = 0, length = Infinity, isBeside = false }: Stretch = {}): () => void {
    const film = { media: new TimedMedia(video), start, length, isBeside }
    const events = new AbortController()
    for (const event of EVENTS) video.addEventListener(event, this.#consider, events)
    video.addEventListener('loadedmetadata', () => this.#place(film), events)
    this.#films.add(film)
    this.#follow()
    this.#consider()
    return () => {
      events.abort()
      film.media.stop()
      this.#films.delete(film)
      if (this.#leading.length) return
      this.pause()
      this.#sounds.close()
    }
  }

  setTracks(tracks: readonly AudioTrack[], muted: boolean): void {
    this.#sounds.load(tracks, muted)
    this.#follow()
  }

  play(): void {
    if (this.#wantsPlay) return
    this.#wantsPlay = true
    if (this.time >= this.duration - END_MARGIN_SECONDS) this.seek(0)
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

  /** Those that all others wait for, without the ones that can't be opened; they may come back. */
  get #leading(): readonly ShownFilm[] {
    return [...this.#films].filter(({ isBeside, media }) => !isBeside && !media.element.error)
  }

  /** Something about the films has changed: their length, or whether they are there. */
  #consider = () => {
    const leading = this.#leading
    const length = Math.min(...leading.map(lengthOf))
    const isKnown = length > 0 && length < Infinity
    if (isKnown) {
      // It stands on its last picture, and begins anew when it is played again.
      this.#clock.loopStart = length
      this.#clock.duration = length
    }
    if (this.#wantsPlay && isKnown && leading.every((film) => film.media.isReady && !isStarved(film)))
      this.#clock.start(Math.max(this.#sounds.lagMs, ...[...this.#films].map(({ media }) => media.lagMs)))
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
    for (const film of this.#films) {
      const { media, start, length } = film
      if (!isRunning) this.#place(film)
      else if (!media.holdBefore(start + length)) media.run(start + running, 1, TOLERANCE_SECONDS)
    }
    this.#sounds.update(running, isRunning)
  }

  /** Puts the film to where it belongs. */
  #place({ media, start, length }: ShownFilm): void {
    const { running, isRunning } = this.#clock
    const time = isRunning ? running + AHEAD_SECONDS : running
    media.waitAt(start + Math.min(time, length - LAST_PICTURE_SECONDS))
  }

  #isMissing(): boolean {
    const leading = this.#leading
    if (leading.length && !leading.some(isStarved)) this.#starvedSince = 0
    else this.#starvedSince ||= performance.now()
    return this.#starvedSince > 0 && performance.now() - this.#starvedSince > BUFFERING_MS
  }

  #rest(): void {
    this.#starvedSince = 0
    for (const { media } of this.#films) media.stop()
    this.#sounds.stop()
    this.#tell()
  }

  #tell(): void {
    for (const listener of this.#listeners) listener()
  }
}
