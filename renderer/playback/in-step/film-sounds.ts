// Voice and music under a film: in step with its clock, and louder than their files where that is asked.
import { TimedMedia, UNHEARD } from '../engine/timed-media'

export interface AudioTrack {
  key: 'origin' | 'origin-vocal' | 'origin-bgm' | 'voice' | 'bgm'
  url: string
  /** Of a file that the user chose. */
  name?: string
  /** 1 leaves the track as loud as it is. */
  gain: number
  /** Where in the track the film begins. */
  offsetSec?: number
}

/** Nobody hears where exactly a piece of music is. */
const toleranceOf = ({ key }: AudioTrack): number => (key === 'bgm' ? 0.3 : 0.03)

class TrackPlayer {
  #media: TimedMedia
  /** Given once the track had to be louder than an element can be: from then on it plays through the graph. */
  #amplifier: GainNode | undefined
  #mayAmplify = true

  constructor(
    readonly url: string,
    readonly graph: () => AudioContext,
  ) {
    this.#media = this.#open(new Audio())
  }

  get lagMs(): number {
    return this.#media.isReady ? this.#media.lagMs : 0
  }

  follow(track: AudioTrack, time: number, playing: boolean, muted: boolean): void {
    if (track.gain > 1 && this.#mayAmplify && !this.#amplifier) this.#amplify()
    this.#setLoudness(muted ? 0 : track.gain)
    const media = this.#media
    const position = (track.offsetSec ?? 0) + time
    const { duration, ended } = media.element
    if (position >= duration) media.stop()
    else if (playing && !ended) media.run(position, 1, toleranceOf(track))
    else media.waitAt(Math.max(0, position))
  }

  stop(): void {
    this.#media.stop()
  }

  close(): void {
    this.#media.close()
    this.#amplifier?.disconnect()
  }

  #open(element: HTMLAudioElement): TimedMedia {
    const media = new TimedMedia(element)
    element.preload = 'auto'
    media.open(this.url, 1)
    return media
  }

  #setLoudness(gain: number): void {
    if (this.#amplifier) this.#amplifier.gain.value = gain
    else this.#media.element.volume = Math.min(1, Math.max(UNHEARD, gain))
  }

  #amplify(): void {
    const element = new Audio()
    // Has to be said before the file is opened, or the graph gets silence.
    element.crossOrigin = 'anonymous'
    element.addEventListener('error', () => this.#playPlain(), { once: true })
    try {
      const context = this.graph()
      const amplifier = context.createGain()
      context.createMediaElementSource(element).connect(amplifier).connect(context.destination)
      this.#media.close()
      this.#amplifier = amplifier
      this.#media = this.#open(element)
    } catch {
      this.#mayAmplify = false
    }
  }

  /** Its host lets nobody work on the sound. */
  #playPlain(): void {
    if (!this.#amplifier) return
    this.close()
    this.#amplifier = undefined
    this.#mayAmplify = false
    this.#media = this.#open(new Audio())
  }
}

export class FilmSounds {
  readonly #players = new Map<string, TrackPlayer>()
  #tracks: readonly AudioTrack[] = []
  #muted = false
  #context: AudioContext | undefined

  /** How long the clock has to wait after a press on play. */
  get lagMs(): number {
    return Math.max(0, ...[...this.#players.values()].map((player) => player.lagMs))
  }

  /** Tracks that stay the same play on. */
  load(tracks: readonly AudioTrack[], muted: boolean): void {
    this.#tracks = tracks
    this.#muted = muted
    for (const [key, player] of this.#players)
      if (!tracks.some((track) => track.key === key && track.url === player.url)) {
        player.close()
        this.#players.delete(key)
      }
  }

  /** Belongs into every step of the clock, with its `running` time. */
  update(time: number, playing: boolean): void {
    if (playing && this.#context?.state === 'suspended') void this.#context.resume()
    for (const track of this.#tracks) {
      const player = this.#players.get(track.key) ?? new TrackPlayer(track.url, this.#graph)
      this.#players.set(track.key, player)
      player.follow(track, time, playing, this.#muted)
    }
  }

  stop(): void {
    for (const player of this.#players.values()) player.stop()
  }

  close(): void {
    this.load([], false)
    void this.#context?.close()
    this.#context = undefined
  }

  #graph = (): AudioContext => {
    this.#context ??= new AudioContext()
    return this.#context
  }
}
