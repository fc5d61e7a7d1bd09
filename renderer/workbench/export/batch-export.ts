import { extractErrorText } from '../../../common/errors'
import type {
  ComposeItemEvent,
  ComposeProgress,
  CompositionItem,
  ExportCompositionsRequest,
} from '../../../common/records/compose'
import { translate } from '../../i18n/translate'

/** More are left out by the render. */
export const MOST_FILMS_PER_EXPORT = 500

/** What became of a batch; every film that it counts lies on disk. */
export interface BatchExportResult {
  exported: number
  failed: number
  /** Empty when nothing says where the films are. */
  directory: string
  cancelled: boolean
  /** The export as a whole failed. */
  error?: string
  failures: readonly { index: number; error: string }[]
  /** Copies of the exported films, kept until `discardRenderedCopies`. */
  items: readonly CompositionItem[]
}

export interface BatchExportWatch {
  onProgress?: (progress: ComposeProgress) => void
  /** Each film, as soon as it is there or has failed. */
  onItem?: (event: ComposeItemEvent) => void
}

/** Never rejects. Progress and films of other exports are kept away from the callbacks. */
export async function runBatchExport(
  request: ExportCompositionsRequest & { jobId: string },
  { onProgress, onItem }: BatchExportWatch = {},
): Promise<BatchExportResult> {
  const items: CompositionItem[] = []
  const failures: { index: number; error: string }[] = []
  const { timeline } = window
  const subscriptions = [
    timeline.onComposeProgress((progress) => {
      if (progress.jobId === request.jobId) onProgress?.(progress)
    }),
    timeline.onComposeItem((event) => {
      if (event.jobId !== request.jobId) return
      if (event.ok) items.push(event.item)
      else failures.push({ index: event.index, error: event.error })
      onItem?.(event)
    }),
  ]
  // An export that breaks off has made the films that were told until then.
  const brokenOff = (error: string, cancelled = false): BatchExportResult => ({
    exported: items.length,
    failed: failures.length,
    directory: '',
    cancelled,
    failures,
    items,
    ...(!cancelled && { error: error || translate('mixPreview.toast.batchExportFailed') }),
  })
  try {
    const answer = await timeline.exportCompositions(request)
    if (!answer.ok) return brokenOff(answer.error ?? '', !!answer.cancelled)
    return {
      exported: answer.exported,
      failed: answer.failures.length,
      directory: answer.directory,
      cancelled: !!answer.cancelled,
      failures: answer.failures.map(({ index, error }) => ({ index, error })),
      items: answer.items,
    }
  } catch (failure) {
    return brokenOff(extractErrorText(failure))
  } finally {
    for (const unsubscribe of subscriptions) unsubscribe()
  }
}

/** The film that is being rendered is finished, no further one is begun. */
export function cancelBatchExport(jobId: string): void {
  window.timeline.composeCancel({ jobId }).catch(() => undefined)
}

/** The copies of exported films take as much space as the films. Call it when nothing uploads them any more. */
export function discardRenderedCopies(items: readonly Pick<CompositionItem, 'filePath'>[]): void {
  const filePaths = items.map(({ filePath }) => filePath)
  if (filePaths.length) window.timeline.cleanupCompositions({ filePaths }).catch(() => undefined)
}
