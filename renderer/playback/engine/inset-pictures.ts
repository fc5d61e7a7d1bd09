// Picture-in-picture videos, each in an element of its own that the page places.
import { endOf, isWithin } from '../../../common/span'
import { type FilmPicture, onFrames } from './film'
import type { MediaFailure } from './media-failure'
import { PictureSlot } from './picture-slot'

export interface Moment {
  /** What the user sees. */
  time: number
  /** Where the run is; before `time` while it is about to start. */
  running: number
  isRunning: boolean
  frameRate: number
}

export class InsetPictures {
  readonly #slots = new Map<string, PictureSlot>()

  constructor(readonly onChange: () => void) {}

  /** Answers how to end that. */
  show(id: string, video: HTMLVideoElement): () => void {
    const slot = new PictureSlot(video, this.onChange)
    this.#slots.set(id, slot)
    return () => {
      this.#slots.delete(id)
      slot.close()
    }
  }

  /** Width divided by height, once it is known. */
  aspectOf(id: string): number | undefined {
    const { videoWidth = 0, videoHeight = 0 } = this.#slots.get(id)?.video ?? {}
    return videoHeight > 0 ? videoWidth / videoHeight : undefined
  }

  follow(clips: readonly FilmPicture[], { time, running, isRunning, frameRate }: Moment): void {
    for (const [id, slot] of this.#slots) {
      const clip = clips.find((picture) => picture.id === id)
      if (!clip) continue
      if (slot.clip?.file !== clip.file) slot.hold(clip, time)
      slot.setLoudness(isWithin(clip, time) ? 1 : 0)
      if (isRunning && running >= endOf(clip)) slot.media.stop()
      // Its sound begins when it is meant to, a still picture is the one that the film has.
      else slot.follow(isRunning ? clip : onFrames(clip, frameRate), running, isRunning)
    }
  }

  pause(): void {
    for (const { media } of this.#slots.values()) media.stop()
  }

  retry(): void {
    for (const slot of this.#slots.values()) if (slot.failure) slot.retry()
  }

  failuresAt(time: number): MediaFailure[] {
    return [...this.#slots.values()].flatMap(({ clip, failure: reason }) =>
      clip && reason && isWithin(clip, time) ? [{ id: clip.id, kind: 'video', name: clip.name, reason }] : [],
    )
  }
}
