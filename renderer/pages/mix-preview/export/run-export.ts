import { type ExportVideoSettings, exportFrameSize } from '../../../../common/export-settings'
import type { ExportVariant, PreviewVariant } from '../../../../common/records/variant'
import { toExportVariant } from '../../../model/variants/export-form'
import { type BatchExportResult, runBatchExport } from '../../../workbench/export/batch-export'
import { type VariantNames, variantDisplayName } from '../names/variant-names'
import { inSlices } from '../variants/in-slices'
import { exportRuns, followExport } from './export-runs'

export interface ExportSettings {
  /** Of the folder that is made for the films. */
  folderName: string
  /** Where it is made; empty leaves the question to the render. */
  directory: string
  video: ExportVideoSettings
}

function* exportForms(variants: readonly PreviewVariant[], names: VariantNames): Generator<void, ExportVariant[]> {
  const forms: ExportVariant[] = []
  for (const variant of variants) {
    forms.push(toExportVariant({ ...variant, name: variantDisplayName(names, variant.index) }))
    yield
  }
  return forms
}

const CANCELLED: BatchExportResult = {
  exported: 0,
  failed: 0,
  directory: '',
  cancelled: true,
  failures: [],
  items: [],
}

/** While it lasts, `exportRuns` tells how far it is. */
export async function exportVariants(
  runKey: string,
  variants: readonly PreviewVariant[],
  names: VariantNames,
  { folderName, directory, video }: ExportSettings,
): Promise<BatchExportResult> {
  const jobId = `export-${Date.now()}`
  const films = new Map(variants.slice(0, 1).map(({ index }) => [index, 0]))
  exportRuns.set({ [runKey]: { jobId, completed: 0, total: variants.length, films, isCancelled: false } })
  try {
    const forms = await inSlices(exportForms(variants, names), new AbortController().signal)
    if (exportRuns.state[runKey]?.isCancelled) return CANCELLED
    const { width, height } = exportFrameSize(video)
    const { fps, bitrateKbps } = video
    return await runBatchExport(
      {
        jobId,
        variants: forms,
        folderName,
        fps,
        bitrateKbps,
        outputWidth: width,
        outputHeight: height,
        ...(directory && { outputDirectory: directory }),
      },
      { onProgress: (progress) => followExport(runKey, jobId, progress) },
    )
  } finally {
    exportRuns.set({ [runKey]: undefined })
  }
}
