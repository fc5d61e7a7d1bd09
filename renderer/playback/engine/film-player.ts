// Plays a film that exists only as its parts: picture, picture-in-picture and sounds follow one clock.
import type { FrameSize } from '../../../common/export-settings'
import { snapSecondsToFrame } from '../../../common/transitions'
import { Clock, type ClockReport } from './clock'
import { Deck } from './deck'
import { EMPTY_FILM, endOf, type Film, isWithin, type Scene, sceneAt } from './film'
import { FramePainter } from './frame-painter'
import type { MediaFailure } from './media-failure'
import { PictureSlot } from './picture-slot'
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

/** A picture that is missing for less is not worth a stop. */
const BUFFERING_MS = 180
/** A file that brings nothing for this long is passed over. */
const SILENT_LINE_MS = 8000
/** Voices that are not there by then come in late. */
const VOICE_PATIENCE_MS = 1500
const WATCH_MS = 250

export class FilmPlayer {
  readonly #clock: Clock
  readonly #listeners = new Set<() => void>()
  readonly #pictures = new Map<string, PictureSlot>()
  #film: Film = EMPTY_FILM
  #equipment: Equipment | undefined
  #scene: Scene = { progress: 1 }
  #wantsPlay = false
  #hasPicture = false
  #missingSince = 0
  #waitingSince = 0
  #watch = 0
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
    if (this.#waitingSince) return 'buffering'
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
    this.#equipment?.sounds.load(film.sounds)
    this.#clock.duration = film.duration
    this.#refresh()
    this.#paint()
  }

  play(): void {
    if (this.#wantsPlay || this.#film.duration <= 0) return
    if (this.time >= this.#film.duration - 0.001) this.#clock.seek(this.#film.loopStart)
    this.#wantsPlay = true
    this.#wait()
  }

  pause(): void {
    const wasPlaying = this.#wantsPlay
    this.#wantsPlay = false
    this.#endWait()
    this.#clock.stop()
    this.#stopMedia()
    if (!wasPlaying) return
    this.#refresh()
  }

  toggle(): void {
    if (this.#wantsPlay) this.pause()
    else this.play()
  }

  /** Stands there afterwards. */
  seek(seconds: number): void {
    this.#wantsPlay = false
    this.#endWait()
    this.#stopMedia()
    this.#clock.seek(seconds)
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
    for (const slot of this.#pictures.values()) if (slot.failure) slot.retry()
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
    const slot = new PictureSlot(video, () => this.#tell())
    this.#pictures.set(id, slot)
    this.#followPicture(id, slot)
    return () => {
      this.#pictures.delete(id)
      slot.close()
    }
  }

  /** Width divided by height of a picture-in-picture video, once it is known. */
  aspectOfPicture(id: string): number | undefined {
    const { videoWidth = 0, videoHeight = 0 } = this.#pictures.get(id)?.video ?? {}
    return videoHeight > 0 ? videoWidth / videoHeight : undefined
  }

  /** Seconds between the clock and each voice that is heard. */
  voiceDistances(): number[] {
    return this.#clock.isRunning ? (this.#equipment?.sounds.distances(this.#clock.running) ?? []) : []
  }

  #step(report: ClockReport): void {
    this.#scene = sceneAt(this.#film, report.time)
    this.#follow()
    if (this.#clock.isRunning) this.#checkPicture()
    // The picture of this time may have been there before anybody asked for it.
    else this.#paint()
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
    for (const [id, slot] of this.#pictures) this.#followPicture(id, slot)
  }

  #followPicture(id: string, slot: PictureSlot): void {
    const clip = this.#film.pictures.find((picture) => picture.id === id)
    if (!clip) return
    const { running, isRunning, time } = this.#clock
    if (slot.clip?.file !== clip.file) slot.hold(clip, time)
    slot.setLoudness(isWithin(clip, time) ? 1 : 0)
    if (isRunning && running >= endOf(clip)) slot.media.stop()
    else slot.follow(clip, running, isRunning)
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

  /** Stops the clock when the picture is missing for longer than a moment. */
  #checkPicture(): void {
    const { active } = this.#equipment?.deck ?? {}
    const isMissing = this.#scene.segment && active && !active.failure && (!active.isReady || active.isStarved)
    if (!isMissing) this.#missingSince = 0
    else if (!this.#missingSince) this.#missingSince = performance.now()
    else if (performance.now() - this.#missingSince > BUFFERING_MS) {
      this.#clock.stop()
      this.#stopMedia()
      this.#wait()
    }
  }

  /** Until everything is there that is seen and heard now. */
  #wait(): void {
    this.#missingSince = 0
    this.#waitingSince = performance.now()
    this.#refresh()
    this.#consider()
    if (this.#waitingSince) this.#watch = window.setInterval(() => this.#consider(), WATCH_MS)
  }

  #endWait(): void {
    this.#waitingSince = 0
    clearInterval(this.#watch)
  }

  #consider(): void {
    const { deck, sounds } = this.#equipment ?? {}
    if (deck?.active.failure) this.#paint()
    if (deck && sounds && this.#waitingSince) {
      const now = performance.now()
      const { active } = deck
      const canSee = !this.#scene.segment || active.isReady || active.failure
      if (!canSee && now - Math.max(active.heardAt, this.#waitingSince) > SILENT_LINE_MS) active.giveUp()
      else if (canSee && (sounds.isReadyAt(this.time) || now - this.#waitingSince > VOICE_PATIENCE_MS)) {
        this.#endWait()
        this.#clock.start(Math.max(deck.leadMs, sounds.leadMs(this.time)))
      }
    }
    this.#tell()
  }

  #stopMedia(): void {
    this.#equipment?.deck.pause()
    this.#equipment?.sounds.pause()
    for (const { media } of this.#pictures.values()) media.stop()
  }

  #findFailures(): MediaFailure[] {
    const { deck, sounds } = this.#equipment ?? {}
    const reason = deck?.active.failure
    const main = this.segment
    const pictures = [...this.#pictures.values()].flatMap(({ clip, failure }) =>
      clip && failure && isWithin(clip, this.time) ? [{ clip, reason: failure }] : [],
    )
    return [
      ...(reason && main ? [{ clip: main, reason }, ...pictures] : pictures).map(({ clip, ...why }) => ({
        ...{ id: clip.id, kind: 'video' as const, name: clip.name },
        ...why,
      })),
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
