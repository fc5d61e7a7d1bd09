// Plays a film that exists only as its parts: picture, picture-in-picture and sounds follow one clock.
import type { FrameSize } from '../../../common/export-settings'
import { snapSecondsToFrame } from '../../../common/transitions'
import { Clock, type ClockReport } from './clock'
import { Deck } from './deck'
import { EMPTY_FILM, type Film, type Scene, sceneAt } from './film'
import { FramePainter } from './frame-painter'
import { InsetPictures } from './inset-pictures'
import type { MediaFailure } from './media-failure'
import { Patience } from './patience'
import { type Gains, Sounds } from './sounds'

export type PlayerStatus = 'idle' | 'loading' | 'buffering' | 'ready' | 'error'

/** The elements that a player works with. */
export interface PlayerStage {
  canvas: HTMLCanvasElement
  videos: readonly [HTMLVideoElement, HTMLVideoElement]
  sounds: HTMLElement
}

interface Equipment {
  deck: Deck
  painter: FramePainter
  sounds: Sounds
}

export class FilmPlayer {
  readonly #clock: Clock
  readonly #listeners = new Set<() => void>()
  readonly #patience = new Patience(() => this.#consider())
  readonly #insets = new InsetPictures(() => this.#tell())
  #film: Film = EMPTY_FILM
  #equipment: Equipment | undefined
  #scene: Scene = { progress: 1 }
  #wantsPlay = false
  #hasPicture = false
  #gains: Gains = {}
  #failures: readonly MediaFailure[] = []

  constructor(
    /** Every new time; `jumped` unless it came by playing. */
    readonly onTime?: (report: ClockReport) => void,
  ) {
    this.#clock = new Clock(
      (report) => this.#step(report),
      () => this.pause(),
    )
  }

  get film(): Film {
    return this.#film
  }

  get time(): number {
    return this.#clock.time
  }

  get duration(): number {
    return this.#film.duration
  }

  /** Plays, or will as soon as there is something to show. */
  get isPlaying(): boolean {
    return this.#wantsPlay
  }

  /** There is a picture of the film on the canvas. */
  get hasPicture(): boolean {
    return this.#hasPicture
  }

  get segment() {
    return this.#scene.leaving ?? this.#scene.segment
  }

  get status(): PlayerStatus {
    const slot = this.#equipment?.deck.active
    if (!slot || !this.segment) return 'idle'
    if (slot.failure) return 'error'
    if (this.#patience.isWaiting) return 'buffering'
    return slot.isReady ? 'ready' : this.#wantsPlay ? 'buffering' : 'loading'
  }

  /** What can't be seen or heard at this moment; the same list until it changes. */
  get failures(): readonly MediaFailure[] {
    return this.#failures
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  attach({ canvas, videos, sounds }: PlayerStage): void {
    const changed = () => this.#consider()
    this.#equipment = {
      deck: new Deck(videos, () => this.#showPicture(), changed),
      painter: new FramePainter(canvas),
      sounds: new Sounds(sounds, changed),
    }
    this.#equipment.sounds.gains = this.#gains
    this.load(this.#film)
  }

  detach(): void {
    this.pause()
    this.#equipment?.deck.close()
    this.#equipment?.sounds.close()
    this.#equipment = undefined
    this.#hasPicture = false
  }

  /** Another version of the film, or another one. The time stays. */
  load(film: Film): void {
    this.#film = film
    this.#clock.frameRate = film.frameRate
    this.#clock.loopStart = film.loopStart
    this.#equipment?.sounds.load(film)
    this.#clock.duration = film.duration
    this.#refresh()
    this.#paint()
  }

  play(): void {
    if (this.#wantsPlay || this.#film.duration <= 0) return
    if (this.time >= this.#film.duration - 0.001) this.#clock.seek(this.#film.loopStart)
    this.#wantsPlay = true
    // Links and lines recover.
    const { active } = this.#equipment?.deck ?? {}
    if (active?.failure) active.retry()
    this.#wait()
  }

  pause(): void {
    const wasPlaying = this.#wantsPlay
    this.#wantsPlay = false
    this.#patience.end()
    this.#clock.stop()
    this.#stopMedia()
    if (!wasPlaying) return
    this.#refresh()
  }

  toggle(): void {
    if (this.#wantsPlay) this.pause()
    else this.play()
  }

  /** A film that plays goes on from there, unless that is its end. */
  seek(seconds: number): void {
    this.#wantsPlay &&= seconds < this.#film.duration - 0.001
    this.#patience.end()
    this.#stopMedia()
    this.#clock.seek(seconds)
    if (this.#wantsPlay) this.#wait()
  }

  /** The pointer rests on this place of the seek bar. */
  expect(seconds: number): void {
    const time = snapSecondsToFrame(seconds, this.#film.frameRate)
    const { segment } = sceneAt(this.#film, time)
    if (segment && !this.#wantsPlay) this.#equipment?.deck.expect(segment, time)
  }

  retry(): void {
    const { deck, sounds } = this.#equipment ?? {}
    if (deck?.active.failure) deck.active.retry()
    this.#insets.retry()
    sounds?.retry()
    this.#tell()
  }

  setGains(gains: Gains): void {
    this.#gains = gains
    if (!this.#equipment) return
    this.#equipment.sounds.gains = gains
    this.#equipment.sounds.update(this.#clock.running, this.#clock.isRunning)
  }

  resize(size: FrameSize): void {
    if (this.#equipment?.painter.resize(size)) this.#paint()
  }

  /** Plays a picture-in-picture video in this element. Answers how to end that. */
  showPicture(id: string, video: HTMLVideoElement): () => void {
    const end = this.#insets.show(id, video)
    this.#insets.follow(this.#film.pictures, this.#clock)
    return end
  }

  aspectOfPicture(id: string): number | undefined {
    return this.#insets.aspectOf(id)
  }

  /** Seconds between the clock and each voice that is heard. */
  voiceDistances(): number[] {
    return this.#clock.isRunning ? (this.#equipment?.sounds.distances(this.#clock.running) ?? []) : []
  }

  #step(report: ClockReport): void {
    const { leaving } = this.#scene
    this.#scene = sceneAt(this.#film, report.time)
    this.#follow()
    if (this.#clock.isRunning) this.#checkPicture()
    // The picture of this time may have been there before anybody asked for it. So is the first one that a transition
    // brings: the next would come a moment later, and the film would stand still until then.
    if (!this.#clock.isRunning || (this.#scene.leaving && !leaving)) this.#paint()
    this.onTime?.(report)
    this.#tell()
  }

  #refresh(): void {
    this.#scene = sceneAt(this.#film, this.time)
    this.#follow()
    this.#tell()
  }

  #follow(): void {
    if (!this.#equipment) return
    const { deck } = this.#equipment
    const { running, isRunning } = this.#clock
    deck.update(this.#scene, running, isRunning)
    // After a jump the picture comes first, see #showPicture.
    if (isRunning || deck.active.isReady || !this.#scene.segment) this.#followBesides()
  }

  #followBesides(): void {
    this.#equipment?.sounds.update(this.#clock.running, this.#clock.isRunning)
    this.#insets.follow(this.#film.pictures, this.#clock)
  }

  #showPicture(): void {
    this.#paint()
    if (this.#clock.isRunning) return
    this.#followBesides()
    this.#consider()
  }

  #paint(): void {
    if (!this.#equipment) return
    const { deck, painter } = this.#equipment
    const { picture, incoming } = deck.pictures
    const { segment, leaving, progress } = this.#scene
    const seen = leaving ?? segment
    if (!seen || deck.active.failure) {
      painter.clear()
      this.#hasPicture = false
    } else if (picture) {
      const mixing = incoming &&
        segment && { incoming: { video: incoming, clip: segment }, type: segment.transition?.type, progress }
      painter.paint({ video: picture, clip: seen }, mixing)
      this.#hasPicture = true
    }
  }

  #checkPicture(): void {
    const { active } = this.#equipment?.deck ?? {}
    if (!active || !this.#scene.segment || !this.#patience.isOver(active)) return
    this.#clock.stop()
    this.#stopMedia()
    this.#wait()
  }

  /** Until everything is there that is seen and heard now. */
  #wait(): void {
    this.#patience.begin()
    this.#refresh()
    this.#consider()
  }

  #consider(): void {
    const { deck, sounds } = this.#equipment ?? {}
    if (deck?.active.failure) this.#paint()
    const seen = this.#scene.segment && deck?.active
    // What sounds are missing shows only once they were asked for, and each must be at its place before the clock runs.
    if (this.#patience.isWaiting && (!seen || seen.isReady || seen.failure)) this.#followBesides()
    if (deck && sounds && this.#patience.isWaiting && this.#patience.canGoOn(seen, sounds.isReadyAt(this.time))) {
      this.#patience.end()
      this.#clock.start(Math.max(deck.leadMs, sounds.leadMs(this.time)))
    }
    this.#tell()
  }

  #stopMedia(): void {
    this.#equipment?.deck.pause()
    this.#equipment?.sounds.pause()
    this.#insets.pause()
  }

  #findFailures(): MediaFailure[] {
    const { deck, sounds } = this.#equipment ?? {}
    const reason = deck?.active.failure
    const { segment } = this
    return [
      ...(reason && segment ? [{ id: segment.id, kind: 'video' as const, name: segment.name, reason }] : []),
      ...this.#insets.failuresAt(this.time),
      ...(sounds?.failuresAt(this.time) ?? []),
    ]
  }

  #tell(): void {
    const found = this.#findFailures()
    const isSame =
      found.length === this.#failures.length &&
      found.every(
        ({ id, reason }, index) => id === this.#failures[index]?.id && reason === this.#failures[index].reason,
      )
    if (!isSame) this.#failures = found
    for (const listener of this.#listeners) listener()
  }
}
