// The films of a page, from the first preview to the export. They outlast what is on the screen.
import { extractErrorText } from '../../../../common/errors'
import { translate } from '../../../i18n/translate'
import { Store } from '../../../ui/store'
import type { ToastContextValue } from '../../../ui/toast/toast'
import { isTtsCancelled } from '../../../voice/tts-retry'
import { MOST_FILMS_PER_EXPORT } from '../../../workbench/export/batch-export'
import { clampBgmVolume, clampVoiceVolume } from '../document/export-config'
import { type EasyMixPreviewSession, easyMixPreviewFingerprint } from '../document/preview-session'
import type { EasyMixVariant } from './easy-mix-variant'
import { exportFilms } from './export-films'
import { ExportProgress } from './export-progress'
import { makeEasyMixBatch } from './make-batch'
import { applyMixLevels } from './mix-levels'
import { clampEasyMixVoiceSpeed } from './voice-speed'

export interface FilmBatchState {
  previewLoading: boolean
  previewItems: readonly EasyMixVariant[]
  /** What the user should know of them. */
  previewWarnings: readonly string[]
  /** Of what the films were made from. */
  lastPreviewFingerprint: string
  exporting: boolean
  exportProgress: number
  exportStatusText: string
  /** When not empty, the page asks whether to open this folder. */
  exportFolderPath: string
  mixVoiceVolume: number
  mixBgmVolume: number
  /** Null leaves every film its own speed. */
  mixVoiceSpeed: number | null
}

const isCancelled = (failure: unknown, signal: AbortSignal) => signal.aborted || isTtsCancelled(failure)

export class FilmBatch extends Store<FilmBatchState> {
  readonly #toast: ToastContextValue['toast']
  #session: EasyMixPreviewSession | undefined
  #work = new AbortController()
  /** What ends now is of no interest any more. */
  #isLeft = false

  constructor(toast: ToastContextValue['toast']) {
    super({
      ...{ previewLoading: false, previewItems: [], previewWarnings: [], lastPreviewFingerprint: '' },
      ...{ exporting: false, exportProgress: 0, exportStatusText: '', exportFolderPath: '' },
      ...{ mixVoiceVolume: 50, mixBgmVolume: 50, mixVoiceSpeed: null },
    })
    this.#toast = toast
  }

  async #run(cancelledKey: 'previewCancelled' | 'exportCancelled', work: (signal: AbortSignal) => Promise<void>) {
    this.#isLeft = false
    this.#work = new AbortController()
    const { signal } = this.#work
    try {
      await work(signal)
    } catch (failure) {
      if (this.#isLeft) return
      if (isCancelled(failure, signal)) this.#toast(translate(`easyMixBatch.toast.${cancelledKey}`))
      else {
        const fallback = cancelledKey === 'previewCancelled' ? 'previewFailed' : 'exportFailed'
        this.#toast(extractErrorText(failure) || translate(`easyMixBatch.toast.${fallback}`), { tone: 'error' })
      }
    } finally {
      this.set({ previewLoading: false, exporting: false, exportProgress: 0 })
    }
  }

  preview = (session: EasyMixPreviewSession): Promise<void> =>
    this.#run('previewCancelled', async (signal) => {
      const { voiceVolume, bgmVolume } = session.exportConfig
      this.#session = session
      this.set({ previewLoading: true, previewItems: [], mixVoiceSpeed: null })
      this.setLevels({ mixVoiceVolume: voiceVolume, mixBgmVolume: bgmVolume })
      const { variants, warnings } = await makeEasyMixBatch(session, {
        signal,
        onRetry: ({ round, totalRounds, failedCount }) =>
          this.#toast(translate('mixEdit.toast.ttsRetry', { count: failedCount, round, total: totalRounds })),
      })
      const lastPreviewFingerprint = easyMixPreviewFingerprint(session)
      this.set({ previewItems: variants, previewWarnings: warnings, lastPreviewFingerprint })
      this.#toast(translate('easyMixBatch.toast.previewGenerated', { count: variants.length }))
    })

  /** In the ratio that the films are shown in now. */
  export = (ids: readonly string[], aspectPreset: string): Promise<void> =>
    this.#run('exportCancelled', async (signal) => {
      const { previewItems, mixVoiceVolume, mixBgmVolume, mixVoiceSpeed } = this.state
      const wanted = new Set(ids)
      const chosen = previewItems.filter(({ id }) => wanted.has(id))
      if (!wanted.size) return this.#toast(translate('easyMixBatch.toast.pickVariants'))
      if (!chosen.length || !this.#session) return this.#toast(translate('easyMixBatch.toast.variantsStale'))
      const { taskId } = this.#session
      const films = chosen.slice(0, MOST_FILMS_PER_EXPORT)
      const levels = { voiceVolume: mixVoiceVolume, bgmVolume: mixBgmVolume, voiceSpeed: mixVoiceSpeed }
      const progress = new ExportProgress(films.length, (exportProgress) => this.set({ exportProgress }))
      this.set({ exporting: true, exportStatusText: translate('easyMixBatch.status.exporting') })
      try {
        const { message, failed, directory } = await exportFilms({
          variants: films.map((variant) => applyMixLevels(variant, levels)),
          ...{ chosen: chosen.length, taskId, aspectPreset, signal },
          onStage: (stage) => this.set({ exportStatusText: translate(`easyMixBatch.status.${stage}`) }),
          onReached: (percent) => progress.reach(percent),
        })
        if (this.#isLeft) return
        this.#toast(message, failed ? { tone: 'error' } : undefined)
        this.set({ exportFolderPath: directory })
      } finally {
        progress.stop()
      }
    })

  /** The film that is being made is still finished. */
  cancel = (): void => {
    this.#work.abort()
    this.set({ exportStatusText: translate('easyMix.rewrite.cancelling') })
  }

  leave = (): void => {
    this.#isLeft = true
    this.cancel()
  }

  setLevels = (levels: Partial<Pick<FilmBatchState, 'mixVoiceVolume' | 'mixBgmVolume' | 'mixVoiceSpeed'>>): void => {
    const { mixVoiceVolume, mixBgmVolume, mixVoiceSpeed } = { ...this.state, ...levels }
    this.set({
      mixVoiceVolume: clampVoiceVolume(mixVoiceVolume),
      mixBgmVolume: clampBgmVolume(mixBgmVolume),
      mixVoiceSpeed: mixVoiceSpeed === null ? null : clampEasyMixVoiceSpeed(mixVoiceSpeed),
    })
  }

  openFolder = async (): Promise<void> => {
    const answer = await window.timeline.openPath({ path: this.state.exportFolderPath })
    if (answer.ok) this.forgetFolder()
    else this.#toast(answer.error || translate('mixPreview.toast.openFolderFailed'), { tone: 'error' })
  }

  forgetFolder = (): void => this.set({ exportFolderPath: '' })
}
