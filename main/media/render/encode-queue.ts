// How much is encoded at once, over all films that are being made.
import { availableParallelism, freemem, totalmem } from 'node:os'
import { clamp } from '../../../common/numbers'
import type { EncoderLabel } from './encode'

/** What a part of a film takes at most. */
const PART_BYTES = 1.2e9

/** One run does not fill a large processor; more runs than these only get into each other's way. */
function partsAtOnce(): number {
  const cores = availableParallelism()
  const most = cores >= 8 ? 3 : cores >= 4 ? 2 : 1
  // macOS counts memory as taken that it would give back at once.
  const free = process.platform === 'darwin' ? totalmem() / 2 : freemem()
  return clamp(Math.floor(free / PART_BYTES), 1, most)
}

interface Waiting {
  film: number
  start(): void
}

export class EncodeQueue {
  #running = 0
  #limit = 1
  readonly #waiting: Waiting[] = []

  constructor(private readonly mostAtOnce: () => number) {}

  /** Works of earlier films go first, those of one film in their order. */
  async run<T>(film: number, work: () => Promise<T>): Promise<T> {
    // Running work has taken its memory already, and must not count against itself.
    if (this.#running === 0) this.#limit = this.mostAtOnce()
    if (this.#running < this.#limit) this.#running++
    else await this.#turn(film)
    try {
      return await work()
    } finally {
      const next = this.#waiting.shift()
      if (next) next.start()
      else this.#running--
    }
  }

  #turn(film: number): Promise<void> {
    return new Promise((start) => {
      const later = this.#waiting.findIndex((other) => other.film > film)
      this.#waiting.splice(later < 0 ? this.#waiting.length : later, 0, { film, start })
    })
  }
}

/** Graphics hardware encodes few films at once, and one fills it. */
export const ENCODE_QUEUES: Readonly<Record<EncoderLabel, EncodeQueue>> = {
  software: new EncodeQueue(partsAtOnce),
  nvenc: new EncodeQueue(() => 1),
}
