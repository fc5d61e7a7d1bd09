// Stretches of source videos on their way into the drive: one batch after the other, in the order they were asked for.
import { extractErrorText } from '../../../../common/errors'
import type { OriginalClipsProgress, OriginalClipsRequest } from '../../../../common/records/remix'
import { translate } from '../../../i18n/translate'
import { Store } from '../../../ui/store'
import type { ToastContextValue } from '../../../ui/toast/toast'

/** A stretch of the source video. */
export type OriginalClip = OriginalClipsRequest['clips'][number]

export interface ClipSaveJob extends OriginalClipsRequest {
  /** As the user knows the folder. */
  targetPath: string
}

export interface ClipSaveState {
  /** The one that is being saved. */
  current?: ClipSaveJob
  progress?: OriginalClipsProgress
  waiting: number
}

class ClipSaveQueue extends Store<ClipSaveState> {
  readonly #toast: ToastContextValue['toast']
  readonly #jobs: ClipSaveJob[] = []

  constructor(toast: ToastContextValue['toast']) {
    super({ waiting: 0 })
    this.#toast = toast
  }

  add(job: ClipSaveJob): void {
    if (!job.videoUrl) {
      this.#toast(translate('easyMix.clipSave.dialog.noOriginal'), { tone: 'error' })
      return
    }
    this.#jobs.push(job)
    if (this.state.current) this.#toast(translate('easyMix.clipSave.tip.queued'))
    this.set({ waiting: this.#jobs.length })
    if (!this.state.current) void this.#run()
  }

  async #run(): Promise<void> {
    const unsubscribe = window.remix.onSaveOriginalVideoClipsProgress((progress) => {
      if (progress.taskId === this.state.current?.taskId) this.set({ progress })
    })
    for (let job = this.#jobs.shift(); job; job = this.#jobs.shift()) {
      this.set({ current: job, progress: undefined, waiting: this.#jobs.length })
      await this.#save(job)
    }
    unsubscribe()
    this.set({ current: undefined, progress: undefined })
  }

  async #save({ targetPath, ...request }: ClipSaveJob): Promise<void> {
    const fail = (text: string | undefined) =>
      this.#toast(text || translate('easyMix.clipSave.dialog.failed'), { tone: 'error' })
    try {
      const answer = await window.remix.saveOriginalVideoClips(request)
      if (!answer.ok) return fail(answer.error)
      const { items, errors } = answer.data
      const [reason] = errors
      const count = items.length
      if (!count) fail(reason)
      else if (reason) fail(translate('easyMix.clipSave.toast.partial', { count, failed: errors.length, reason }))
      else this.#toast(translate('easyMix.clipSave.toast.ok', { count, path: targetPath }))
    } catch (failure) {
      fail(extractErrorText(failure))
    }
  }
}

let ofWindow: ClipSaveQueue | undefined

/** Pages share one: what was begun on a closed page goes on, and shows on the others. */
export function clipSavesOfWindow(toast: ToastContextValue['toast']): ClipSaveQueue {
  ofWindow ??= new ClipSaveQueue(toast)
  return ofWindow
}
