// Renders the variants of a request one after another and tells the page about each.
import { mkdir } from 'node:fs/promises'
import { objects } from '../../../bridge/objects'
import type {
  ComposeBatchRequest,
  ComposeBatchResult,
  ComposeProgress,
  CompositionFailure,
  CompositionItem,
  ExportCompositionsRequest,
  ExportCompositionsResult,
} from '../../../common/records/compose'
import type { ExportVariant, VariantBgmClip } from '../../../common/records/variant'
import type { Page } from '../../../platform/desktop'
import { sendTo } from '../../core/channels'
import { getCompositionFolder } from '../composition-folder'
import { copyIntoFolder, sanitizeFilename } from '../export-files'
import { inWorkFolder } from '../work-folders'
import { pruneCompositionFolder, resolveCompositionsDirectory } from './export-folder'
import { prefetchBatchMediaInputs } from './inputs'
import { RENDER_PROFILES, type RenderProfile, resolveExportProfile } from './profiles'
import { type RenderReports, renderVariant } from './render-variant'
import { FilmFonts } from './texts/film-fonts'

const MAX_BATCH_VARIANTS = 500
const { onComposeItem, onComposeProgress } = objects.timeline

/** Ids of jobs that are to stop before their next film. */
const cancelledJobs = new Set<string>()

export function cancelJob(jobId: unknown): { ok: true } | { ok: false; error: string } {
  if (typeof jobId !== 'string' || !jobId) return { ok: false, error: '缺少 jobId' }
  cancelledJobs.add(jobId)
  return { ok: true }
}

interface Job {
  page: Page
  id: string
  variants: ExportVariant[]
  batchMusic: VariantBgmClip[]
  profile: RenderProfile
  /** Begins the console's line about a failed film; its words say what failed. */
  logFailure(index: number, message: string): void
  /** What is done with a rendered film before it counts. */
  deliver(variant: ExportVariant, item: CompositionItem): Promise<unknown>
}

const listOf = <T>(value: T[] | undefined): T[] => (Array.isArray(value) ? value : [])
const idOf = (jobId: unknown) => (typeof jobId === 'string' ? jobId : '')

/** The name that the user knows a film by. */
export const variantLabelOf = ({ name, index }: Pick<ExportVariant, 'name' | 'index'>): string =>
  (typeof name === 'string' && name.trim()) || `混剪成片 ${index}`

type FilmProgress = Pick<ComposeProgress, 'completed' | 'total' | 'seconds' | 'stage'> & { downloadPercent?: number }

/** Progress as pages know it. */
export const progressOf = (
  variant: Pick<ExportVariant, 'index' | 'durationSeconds'> | undefined,
  { name }: RenderProfile,
  progress: FilmProgress,
): ComposeProgress => ({
  ...progress,
  duration: variant?.durationSeconds ?? 0,
  variantIndex: variant?.index ?? 0,
  profile: name,
})

/** The reports of one film while it renders. */
export const reportsTo = (
  variant: ExportVariant,
  profile: RenderProfile,
  counts: Pick<ComposeProgress, 'completed' | 'total'>,
  send: (progress: ComposeProgress) => void,
): RenderReports => ({
  onProgress: (seconds) => send(progressOf(variant, profile, { ...counts, seconds, stage: 'rendering' })),
  onStage: (stage, fraction) => {
    const seconds = stage === 'rendering' ? fraction * variant.durationSeconds : 0
    send(progressOf(variant, profile, { ...counts, seconds, stage, downloadPercent: fraction }))
  },
})

/** Stops between films once the job is cancelled; a film that fails fails alone. */
async function renderEach({ page, id, variants, batchMusic, profile, logFailure, deliver }: Job, fonts: FilmFonts) {
  const items: CompositionItem[] = []
  const failures: CompositionFailure[] = []
  const total = variants.length
  const send = (progress: ComposeProgress) => sendTo(page, onComposeProgress, { ...progress, jobId: id })
  for (const [completed, variant] of variants.entries()) {
    if (cancelledJobs.has(id)) break
    let seconds = 0
    try {
      const reports = reportsTo(variant, profile, { completed, total }, send)
      const item = await renderVariant(variant, batchMusic, profile, fonts, reports)
      await deliver(variant, item)
      items.push(item)
      seconds = variant.durationSeconds
      sendTo(page, onComposeItem, { jobId: id, ok: true, item })
    } catch (failure) {
      const error = failure instanceof Error ? failure.message : String(failure)
      logFailure(variant.index, error)
      failures.push({ id: variant.id, index: variant.index, error })
      sendTo(page, onComposeItem, { jobId: id, ok: false, id: variant.id, index: variant.index, error })
    }
    send(progressOf(variant, profile, { completed: completed + 1, total, seconds, stage: 'completed' }))
  }
  const cancelled = cancelledJobs.delete(id) ? { cancelled: true as const } : {}
  return { items, failures, ...cancelled }
}

const renderAll = (job: Job) => inWorkFolder((folder) => renderEach(job, new FilmFonts(folder)))

export async function exportCompositions(
  page: Page,
  request: ExportCompositionsRequest,
): Promise<ExportCompositionsResult> {
  const variants = listOf(request?.variants).slice(0, MAX_BATCH_VARIANTS)
  if (!variants.length) return { ok: false, error: '没有可导出的组合' }
  const id = idOf(request.jobId)
  const batchMusic = listOf(request.bgmClips)
  const folder = getCompositionFolder()
  await mkdir(folder, { recursive: true })
  const directory = request.tempOnly ? folder : await resolveCompositionsDirectory(request, variants.length)
  if (!directory) return { ok: false, cancelled: true }

  cancelledJobs.delete(id)
  const profile = resolveExportProfile(request)
  await prefetchBatchMediaInputs(variants, batchMusic, (downloadPercent) => {
    const counts = { completed: 0, total: variants.length, seconds: 0, stage: 'downloading' as const }
    sendTo(page, onComposeProgress, { ...progressOf(variants[0], profile, { ...counts, downloadPercent }), jobId: id })
  })
  const result = await renderAll({
    page,
    id,
    variants,
    batchMusic,
    profile,
    logFailure: (index, message) => console.warn(`[mix-export] 混剪成片 ${index} 导出失败：${message}`),
    deliver: async (variant, { filePath }) => {
      if (!request.tempOnly)
        await copyIntoFolder(filePath, directory, sanitizeFilename(`${variantLabelOf(variant)}.mp4`))
    },
  })
  return { ok: true, exported: result.items.length, directory, ...result }
}

/** Films for the composition folder only, in one of the two fixed profiles. */
export async function composeBatch(page: Page, request: ComposeBatchRequest): Promise<ComposeBatchResult> {
  const variants = listOf(request?.variants).slice(0, MAX_BATCH_VARIANTS)
  if (!variants.length) return { ok: false, error: '没有可合成的视频组合' }
  const id = idOf(request.jobId)
  const folder = getCompositionFolder()
  await mkdir(folder, { recursive: true })
  await pruneCompositionFolder(folder)
  cancelledJobs.delete(id)
  const result = await renderAll({
    page,
    id,
    variants,
    batchMusic: listOf(request.bgmClips),
    profile: RENDER_PROFILES[request.profile === 'export' ? 'export' : 'preview'],
    logFailure: (index, message) => console.warn(`[mix-compose] 混剪成片 ${index} 合成失败：${message}`),
    deliver: async () => undefined,
  })
  return { ok: true, ...result }
}
