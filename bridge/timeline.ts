import type {
  Answer,
  ComposeBatchRequest,
  ComposeBatchResult,
  ComposeItemEvent,
  ComposeProgress,
  CoverFrameItem,
  ExportCompositionsRequest,
  ExportCompositionsResult,
  MediaCheckItem,
  MediaCheckResult,
} from '../common/records/compose'
import type { ExportVariant, VariantBgmClip } from '../common/records/variant'
import { built, push, record } from './member'

const exportDirectory =
  record<
    (request: {
      pick: boolean
      defaultPath?: string
    }) => { ok: true; directory: string } | { ok: false; cancelled: true; directory: string }
  >('timeline:export-directory')

export const timeline = {
  cacheMedia:
    record<
      (request: { materialId: string; url: string }) => Answer<{ filePath: string; cached: boolean; sizeBytes: number }>
    >('timeline:cache-media'),
  checkMedia:
    record<(request: { items: MediaCheckItem[] }) => { ok: true; items: MediaCheckResult[] }>('timeline:check-media'),
  composeBatch: record<(request: ComposeBatchRequest) => ComposeBatchResult>('timeline:compose-batch'),
  composeCancel: record<(request: { jobId: string }) => Answer<object>>('timeline:compose-cancel'),
  downloadCompositions: record<
    (request: {
      files: { filePath: string; filename?: string }[]
      move?: boolean
    }) =>
      | { ok: boolean; exported: number; directory: string; failures: unknown[]; error?: string }
      | { ok: false; cancelled?: true; error?: string }
  >('timeline:download-compositions'),
  cleanupCompositions: record<(request: { filePaths: string[] }) => { ok: true; removed: number }>(
    'timeline:cleanup-compositions',
  ),
  exportComposition:
    record<
      (request: { variant: ExportVariant; bgmClips?: VariantBgmClip[]; filename?: string }) => Answer<{
        filePath: string
        encoder: string
        width: number
        height: number
      }>
    >('timeline:export-composition'),
  exportCompositions:
    record<(request: ExportCompositionsRequest) => ExportCompositionsResult>('timeline:export-compositions'),
  requestMaterialCovers:
    record<
      (request: { items: CoverFrameItem[] }) => {
        ok: true
        frames: { key: string; coverUrl: string }[]
        failures: { key: string; error: string }[]
      }
    >('timeline:material-covers'),
  defaultExportDirectory: built(exportDirectory, () => ({ pick: false })),
  pickExportDirectory: built(exportDirectory, (options?: { defaultPath?: string }) => ({
    pick: true,
    defaultPath: options?.defaultPath,
  })),
  openPath: record<(request: { path: string }) => Answer<object>>('timeline:open-path'),
  saveComposition:
    record<(request: { filePath: string; filename?: string }) => Answer<{ filePath: string }>>(
      'timeline:save-composition',
    ),
  onComposeProgress: push<ComposeProgress>('timeline:compose-progress'),
  onComposeItem: push<ComposeItemEvent>('timeline:compose-item'),
  onDownloadProgress: push<{ completed: number; total: number }>('timeline:download-progress'),
}
