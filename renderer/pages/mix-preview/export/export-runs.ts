// The exports of all pages, by their user and the key of the page. They outlive both: a preview that the same user opens
// again shows its own.
import type { ComposeProgress } from '../../../../common/records/compose'
import { currentUserId } from '../../../account/current-user'
import { Store } from '../../../ui/store'
import { type BatchExportResult, cancelBatchExport } from '../../../workbench/export/batch-export'

export interface ExportRun {
  jobId: string
  completed: number
  total: number
  /** From 0 to 1, of the films that are being made, by their numbers. */
  films: ReadonlyMap<number, number>
  /** Ends after the film that is being made. */
  isCancelled: boolean
}

type ByRun<State> = Readonly<Record<string, State | undefined>>
export const runKeyOf = (pageKey: string): string => `${currentUserId()} ${pageKey}`

export const exportRuns = new Store<ByRun<ExportRun>>({})
/** Until the user has seen them. */
export const finishedExports = new Store<ByRun<BatchExportResult>>({})

const change = (runKey: string, jobId: string, next: (run: ExportRun) => Partial<ExportRun>) => {
  const run = exportRuns.state[runKey]
  if (run?.jobId === jobId) exportRuns.set({ [runKey]: { ...run, ...next(run) } })
}

/** What fetching the materials counts for. */
const DOWNLOAD_SHARE = 0.1

function filmFraction({ stage, downloadPercent = 0, seconds, duration }: ComposeProgress): number {
  if (stage === 'downloading') return downloadPercent * DOWNLOAD_SHARE
  const made = duration > 0 ? Math.min(1, seconds / duration) : 0
  return DOWNLOAD_SHARE + made * (1 - DOWNLOAD_SHARE)
}

export function followExport(runKey: string, jobId: string, progress: ComposeProgress): void {
  const { completed, variantIndex, stage } = progress
  change(runKey, jobId, ({ films }) => {
    const next = new Map(films)
    // Several steps report one after the other, each from its own beginning.
    if (stage === 'completed') next.delete(variantIndex)
    else next.set(variantIndex, Math.max(films.get(variantIndex) ?? 0, filmFraction(progress)))
    return { completed, films: next }
  })
}

export function cancelExport(runKey: string): void {
  const run = exportRuns.state[runKey]
  if (!run) return
  change(runKey, run.jobId, () => ({ isCancelled: true }))
  cancelBatchExport(run.jobId)
}
