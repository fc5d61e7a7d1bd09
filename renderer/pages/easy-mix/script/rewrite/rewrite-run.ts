// One page's view of the rewrites of its task: it asks for one, waits, and writes the answer into the script. Knows no React.
import { extractErrorText } from '../../../../../common/errors'
import type { RewriteRecord, TaskShot } from '../../../../../common/records/remix'
import { translate } from '../../../../i18n/translate'
import { placeOrder } from '../../../../task-center/paid-order'
import { Store } from '../../../../ui/store'
import { userTextOf } from '../../saving/error-texts'
import type { ShotEditing } from '../../saving/shot-editing'
import {
  applyRewrite,
  countUnchanged,
  editedSince,
  isForOtherShots,
  type LinesByShot,
  linesOf,
  type RewriteImportMode,
  type RewriteResults,
  withText,
} from './merge-rewrite'
import { RewriteCells } from './rewrite-cells'
import { productNameOf } from './rewrite-record'
import {
  type BatchRewriteDraft,
  clearPendingRewrite,
  PENDING_REWRITE_TTL_MS,
  readPendingRewrite,
  savePendingRewrite,
} from './rewrite-request'
import { isRewriteCancelled, pollRewrite, REWRITE_STATUS_RUNNING } from './wait-for-rewrite'

const WATCH_INTERVAL_MS = 3000

export interface RewriteRunState {
  /** Here or elsewhere. */
  running: boolean
  submitting: boolean
  cancelling: boolean
  /** What can be cancelled. */
  activeId?: number
  history: readonly RewriteRecord[]
}

/** The waits of all pages of this window: two of them would write the same answer twice. */
const waits = new Map<number, AbortController>()

interface Answer {
  results: RewriteResults
  mode: RewriteImportMode
  /** Rows that stand for a shot until its turn comes. */
  count: number
  /** The lines that the new ones may replace; missing when the user has just chosen so. */
  asked?: LinesByShot
  /** The lines of the shots whose new ones are typed into the table. */
  typedFrom?: LinesByShot
}

export interface RewriteRunOptions {
  taskId: number
  editing: () => ShotEditing
  tell: (message: string, tone?: 'error') => void
  /** The service would not take the request: the user corrects it. */
  onRefused: (draft: BatchRewriteDraft) => void
}

export class RewriteRun extends Store<RewriteRunState> {
  readonly cells = new RewriteCells()
  #isWaiting = false
  #isClosed = true
  #watch?: ReturnType<typeof setInterval>
  #runningSince = 0
  readonly #resumed = new Set<number>()

  constructor(private readonly options: RewriteRunOptions) {
    super({ running: false, submitting: false, cancelling: false, history: [] })
  }

  open(): void {
    this.#isClosed = false
    this.#watch = setInterval(() => this.#lookAfter(), WATCH_INTERVAL_MS)
  }

  /** The wait ends, but the rewrite is taken up again when the task is opened the next time. */
  close(): void {
    this.#isClosed = true
    clearInterval(this.#watch)
    if (this.#isWaiting) waits.get(this.state.activeId ?? 0)?.abort()
    this.cells.clear()
  }

  submit(draft: BatchRewriteDraft): Promise<unknown> {
    const { taskId, editing } = this.options
    return editing().runGuarded(async () => {
      const asked = linesOf(editing().getShots(), draft.shotIds)
      await this.#follow(draft, async () => {
        this.set({ submitting: true })
        const rewriteId = await this.#order(draft, asked).catch((failure) => {
          if (!this.#isClosed) this.options.onRefused(draft)
          throw failure
        })
        savePendingRewrite({ taskId, rewriteId, draft, asked })
        await this.#awaitAndApply(rewriteId, draft, { asked, typedFrom: asked })
      })
    })
  }

  /** Takes up a rewrite that an earlier page, or the application before its restart, was waiting for. */
  async resume(): Promise<void> {
    const pending = readPendingRewrite(this.options.taskId)
    if (this.#isWaiting || !pending || !this.options.editing().getShots().length) return
    const { rewriteId, draft, asked } = pending
    if (this.#resumed.has(rewriteId) || waits.has(rewriteId)) return
    this.#resumed.add(rewriteId)
    await this.#follow(draft, () => this.#awaitAndApply(rewriteId, draft, { asked }))
  }

  async cancel(): Promise<void> {
    const { activeId, cancelling } = this.state
    if (!activeId || cancelling) return
    this.set({ cancelling: true })
    try {
      await window.remix.cancelRewrite(activeId)
      waits.get(activeId)?.abort()
      clearPendingRewrite(this.options.taskId)
      this.cells.clear()
      this.set({ running: false, activeId: undefined })
      this.options.tell(translate('easyMix.toast.rewriteCancelled'))
    } catch (failure) {
      this.#tellFailure(failure, translate('easyMix.toast.cancelFailed'))
    } finally {
      this.set({ cancelling: false })
    }
    await this.refresh()
  }

  /** Also learns whether a rewrite runs that this page does not wait for. */
  async refresh(): Promise<void> {
    const history = await window.remix.listRewrites(this.options.taskId).catch(() => undefined)
    if (!history || this.#isClosed) return
    this.set({ history })
    if (this.#isWaiting) return
    const running = history.find(({ rewriteStatus }) => rewriteStatus === REWRITE_STATUS_RUNNING)
    this.#setRunning(Boolean(running))
    this.set({ activeId: running?.rewriteId })
  }

  /** True when it is in the script. */
  async applyPast(results: RewriteResults, mode: RewriteImportMode): Promise<boolean> {
    const { editing, tell } = this.options
    const applied = await editing().runGuarded(async () => {
      const ids = results.map(({ shotId }) => shotId)
      try {
        const typedFrom = linesOf(editing().getShots(), ids)
        const count = Math.max(0, ...results.map(({ rewriteTexts = [] }) => rewriteTexts.length))
        await this.#write({ results, mode, count, typedFrom })
        return true
      } catch (failure) {
        const message = userTextOf(failure)
        const isStale = failure instanceof ShotsChangedError
        tell(isStale ? message : translate('easyMix.toast.applyFailed', { message }), 'error')
        return false
      }
    })
    return applied ?? false
  }

  async #follow(draft: BatchRewriteDraft, work: () => Promise<void>): Promise<void> {
    this.#isWaiting = true
    this.#setRunning(true)
    const { shotIds, count, importMode = 'OVERWRITE' } = draft
    this.cells.await({ shotIds, count, mode: importMode })
    try {
      await work()
    } catch (failure) {
      this.cells.clear()
      if (!isRewriteCancelled(failure)) this.#tellFailure(failure, translate('easyMix.toast.rewriteFailed'))
    }
    this.#isWaiting = false
    if (this.#isClosed) return
    clearPendingRewrite(this.options.taskId)
    this.#setRunning(false)
    this.set({ submitting: false, activeId: undefined })
    await this.refresh()
  }

  async #order(draft: BatchRewriteDraft, asked: LinesByShot): Promise<number> {
    const { taskId } = this.options
    const { rewriteId } = await placeOrder(
      async () => (await window.remix.listRewrites(taskId)).map((record) => ({ ...record, id: record.rewriteId })),
      (record) => productNameOf(record) === draft.productName.trim(),
      () => window.remix.createRewrite({ taskId, request: rewriteRequest(draft, asked) }),
    )
    return rewriteId
  }

  async #awaitAndApply(
    rewriteId: number,
    { importMode: mode = 'OVERWRITE', shotIds, count }: BatchRewriteDraft,
    lines: Pick<Answer, 'asked' | 'typedFrom'>,
  ): Promise<void> {
    const wait = new AbortController()
    if (this.#isClosed) wait.abort()
    waits.set(rewriteId, wait)
    this.set({ activeId: rewriteId })
    try {
      const { originalShots: results = [] } = await pollRewrite(rewriteId, { signal: wait.signal })
      const before = await this.#write({ results, mode, count, ...lines })
      const unchanged = mode === 'OVERWRITE' ? countUnchanged(before, results, shotIds) : 0
      if (unchanged) this.options.tell(translate('easyMix.toast.rewriteUnchanged', { count: unchanged }))
    } finally {
      waits.delete(rewriteId)
    }
  }

  /** Answers the shots as they were. */
  async #write({ results, mode, count, asked, typedFrom = {} }: Answer): Promise<readonly TaskShot[]> {
    let before: readonly TaskShot[] = []
    const saved = await this.options.editing().saveShots((shots) => {
      if (isForOtherShots(shots, results)) throw new ShotsChangedError()
      before = shots
      return applyRewrite(shots, results, mode, asked)
    })
    const edited = editedSince(before, asked)
    const typedIds = withText(results).flatMap(({ shotId }) => (edited.has(shotId) ? [] : shotId))
    const typed = Object.fromEntries(Object.entries(typedFrom).filter(([shotId]) => typedIds.includes(shotId)))
    if (!this.#isClosed) this.cells.type(saved, typed, count, mode)
    return before
  }

  #setRunning(running: boolean): void {
    if (running && !this.state.running) this.#runningSince = Date.now()
    this.set({ running })
  }

  #tellFailure(failure: unknown, otherwise: string): void {
    this.options.tell(extractErrorText(failure) || otherwise, 'error')
  }

  /** While a rewrite runs that no wait of this page follows. */
  #lookAfter(): void {
    if (!this.state.running || this.#isWaiting) return
    if (Date.now() - this.#runningSince < PENDING_REWRITE_TTL_MS) {
      void this.refresh()
      void this.resume()
      return
    }
    clearPendingRewrite(this.options.taskId)
    this.#setRunning(false)
    this.options.tell(translate('easyMix.toast.rewriteTimeout'))
  }
}

class ShotsChangedError extends Error {
  constructor() {
    super(translate('rewriteError.shotsChanged'))
  }
}

/** The service writes from the lines on the page, which it may not have yet. */
function rewriteRequest({ otherRequirements, importMode: _mode, ...draft }: BatchRewriteDraft, asked: LinesByShot) {
  const texts = Object.entries(asked).filter(([, lines]) => lines.length)
  return {
    ...draft,
    ...(otherRequirements && { otherRequirements }),
    ...(texts.length && { shotTexts: Object.fromEntries(texts.map(([shotId, lines]) => [shotId, [...lines]])) }),
  }
}
