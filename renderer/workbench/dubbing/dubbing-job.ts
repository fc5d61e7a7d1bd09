// The one voice-over that a window makes at a time. It outlives the page that asked for it.
import { extractErrorText } from '../../../common/errors'
import type { VoiceDubbingProgress } from '../../shell/preview-tab'
import { TtsCancelledError } from '../../voice/tts-retry'
import type { DubbingRequest } from './dubbing-requests'
import { type DubbedSources, runBatchDubbing } from './run-dubbing'

export type DubbingListener = (progress: VoiceDubbingProgress, sources: DubbedSources | undefined) => void

class DubbingJob {
  progress: VoiceDubbingProgress = { done: 0, total: 0, finished: false }
  sources?: DubbedSources
  readonly listeners = new Set<DubbingListener>()
  readonly #stop = new AbortController()

  constructor(readonly key: string) {}

  #tell(progress: VoiceDubbingProgress): void {
    // What was given up by the user may still be under way.
    if (this.progress.finished) return
    this.progress = progress
    for (const listener of [...this.listeners]) listener(progress, this.sources)
  }

  async run(requests: readonly DubbingRequest[]): Promise<void> {
    const run = { onProgress: (progress: VoiceDubbingProgress) => this.#tell(progress), signal: this.#stop.signal }
    try {
      const { sources, error } = await runBatchDubbing(requests, run)
      if (!this.progress.finished) this.sources = sources
      const total = 2 * requests.length
      this.#tell({ done: total, total, finished: true, error })
    } catch (failure) {
      this.fail(extractErrorText(failure) || '未知错误')
    }
  }

  fail(error: string): void {
    this.#tell({ done: 0, total: 0, finished: true, error })
  }

  /** Sentences that are spoken already are still brought here. */
  stopSpeaking(): void {
    this.#stop.abort()
  }
}

let held: DubbingJob | undefined

/** Ends the job of another key; one with this key goes on. */
export function startDubbingJob(key: string, requests: () => readonly DubbingRequest[]): void {
  if (held?.key === key) return
  held?.stopSpeaking()
  held = new DubbingJob(key)
  void held.run(requests())
}

/** The films are then made with the voices of the timeline. */
export function cancelDubbingJob(): void {
  held?.stopSpeaking()
  held?.fail(new TtsCancelledError().message)
}

/** Tells the present state at once. Answers how to stop listening, or nothing when another job took the place. */
export function subscribeDubbingJob(key: string, listener: DubbingListener): (() => void) | undefined {
  const job = held?.key === key ? held : undefined
  if (!job) return undefined
  job.listeners.add(listener)
  listener(job.progress, job.sources)
  return () => void job.listeners.delete(listener)
}
