// Voice and music under a video: in step with its picture, and louder than their files where that is asked.
import { TimedMedia, UNHEARD } from '../../../playback/engine/timed-media'
import type { AudioTrack } from './result-tracks'

/** Nobody hears where exactly a piece of music is. */
const toleranceOf = ({ key }: AudioTrack): number => (key === 'bgm' ? 0.3 : 0.03)

/** It moves on right now, and does not wait for more of its file. */
export const isRunning = ({ paused, ended, seeking, readyState }: HTMLVideoElement): boolean =>
  !paused && !ended && !seeking && readyState >= HTMLMediaElement.HAVE_FUTURE_DATA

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

  follow(track: AudioTrack, video: HTMLVideoElement, muted: boolean): void {
    if (track.gain > 1 && this.#mayAmplify && !this.#amplifier) this.#amplify()
    this.#setLoudness(muted ? 0 : track.gain)
    const position = Math.max(0, (track.offsetSec ?? 0) + video.currentTime)
    const media = this.#media
    const { duration, ended } = media.element
    if (position >= duration) media.stop()
    else if (isRunning(video) && !ended) media.run(position, 1, toleranceOf(track))
    else media.waitAt(position)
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
    this.close()
    this.#amplifier = undefined
    this.#mayAmplify = false
    this.#media = this.#open(new Audio())
  }
}

export class FilmSounds {
  readonly #players = new Map<string, TrackPlayer>()
  #tracks: readonly AudioTrack[] = []
  #context: AudioContext | undefined

  /** Tracks that stay the same play on. */
  load(tracks: readonly AudioTrack[]): void {
    this.#tracks = tracks
    for (const [key, player] of this.#players)
      if (!tracks.some((track) => track.key === key && track.url === player.url)) {
        player.close()
        this.#players.delete(key)
      }
  }

  /** Belongs into every step of the video, and behind every change of the tracks. */
  follow(video: HTMLVideoElement, muted: boolean): void {
    if (this.#context?.state === 'suspended' && !video.paused) void this.#context.resume()
    for (const track of this.#tracks) {
      const player = this.#players.get(track.key) ?? new TrackPlayer(track.url, this.#graph)
      this.#players.set(track.key, player)
      player.follow(track, video, muted)
    }
  }

  close(): void {
    this.load([])
    void this.#context?.close()
    this.#context = undefined
  }

  #graph = (): AudioContext => {
    this.#context ??= new AudioContext()
    return this.#context
  }
}
