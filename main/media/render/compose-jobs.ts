// Renders the variants of a request and tells the page about each, in their order.
import { rmdirSync } from 'node:fs'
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
import { cleanupCompositions } from '../composition-files'
import { getCompositionFolder } from '../composition-folder'
import { copyIntoFolder, makeFolder, sanitizeFilename } from '../export-files'
import { inWorkFolder, pruneCompositionFolder } from '../work-folders'
import { resolveCompositionsDirectory } from './export-folder'
import { prefetchBatchMediaInputs } from './inputs'
import { RENDER_PROFILES, type RenderProfile, resolveExportProfile } from './profiles'
import { type RenderReports, renderVariant } from './render-variant'
import { FilmFonts } from './texts/film-fonts'

const MAX_BATCH_VARIANTS = 500
const { onComposeItem, onComposeProgress } = objects.timeline

/** What stops the jobs that are under way, by their ids. */
const runningJobs = new Map<string, AbortController>()

export function cancelJob(jobId: unknown): { ok: true } | { ok: false; error: string } {
  if (typeof jobId !== 'string' || !jobId) return { ok: false, error: '缺少 jobId' }
  runningJobs.get(jobId)?.abort()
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

/** While the last parts of a film are made there is room for the first of the next one. */
const FILMS_AT_ONCE = 2

interface FilmUnderWay {
  variant: ExportVariant
  rendering: Promise<CompositionItem>
  /** Lets its progress through: of films that are made ahead the page hears nothing yet. */
  follow(): void
  abandon(): void
}

type SendProgress = (progress: ComposeProgress) => void

function begin(
  { variants, batchMusic, profile }: Job,
  completed: number,
  fonts: FilmFonts,
  send: SendProgress,
): FilmUnderWay {
  const variant = variants[completed] as ExportVariant
  const stop = new AbortController()
  let latest: ComposeProgress | undefined
  let tell: SendProgress = (progress) => {
    latest = progress
  }
  const reports = reportsTo(variant, profile, { completed, total: variants.length }, (progress) => tell(progress))
  const rendering = renderVariant(variant, batchMusic, profile, fonts, reports, stop.signal)
  // Its outcome is asked for only when its turn has come.
  rendering.catch(() => undefined)
  return {
    variant,
    rendering,
    follow() {
      tell = send
      if (latest) send(latest)
    },
    abandon: () => stop.abort(),
  }
}

/** Films are told and delivered in the order of the request. A film that fails fails alone. */
async function renderEach(job: Job, fonts: FilmFonts, cancelled: AbortSignal) {
  const { page, id, variants, profile, logFailure, deliver } = job
  const items: CompositionItem[] = []
  const failures: CompositionFailure[] = []
  const total = variants.length
  const send = (progress: ComposeProgress) => sendTo(page, onComposeProgress, { ...progress, jobId: id })
  const underWay: FilmUnderWay[] = []
  let begun = 0
  const beginNext = () => {
    while (!cancelled.aborted && begun < total && underWay.length < FILMS_AT_ONCE)
      underWay.push(begin(job, begun++, fonts, send))
  }
  const abandoned: FilmUnderWay[] = []
  // The film that the page is told of is finished, those ahead of it are given up.
  const abandonAhead = () => {
    abandoned.push(...underWay.splice(1))
    for (const film of abandoned) film.abandon()
  }
  cancelled.addEventListener('abort', abandonAhead)

  beginNext()
  for (let film = underWay[0]; film; film = underWay[0]) {
    const { variant, rendering } = film
    film.follow()
    let seconds = 0
    try {
      const item = await rendering
      await deliver(variant, item).catch(async (failure) => {
        await cleanupCompositions([item.filePath])
        throw failure
      })
      items.push(item)
      seconds = variant.durationSeconds
      sendTo(page, onComposeItem, { jobId: id, ok: true, item })
    } catch (failure) {
      const error = failure instanceof Error ? failure.message : String(failure)
      logFailure(variant.index, error)
      failures.push({ id: variant.id, index: variant.index, error })
      sendTo(page, onComposeItem, { jobId: id, ok: false, id: variant.id, index: variant.index, error })
    }
    const completed = items.length + failures.length
    send(progressOf(variant, profile, { completed, total, seconds, stage: 'completed' }))
    underWay.shift()
    beginNext()
  }
  const unwanted = await Promise.allSettled(abandoned.map(({ rendering }) => rendering))
  await cleanupCompositions(unwanted.flatMap((film) => (film.status === 'fulfilled' ? film.value.filePath : [])))
  return { items, failures, ...(cancelled.aborted ? { cancelled: true as const } : {}) }
}

const renderAll = (job: Job, cancelled: AbortSignal) =>
  inWorkFolder((folder) => renderEach(job, new FilmFonts(folder), cancelled))

/** Runs a job that can be cancelled by its id meanwhile. */
async function cancellable<T>(id: string, work: (cancelled: AbortSignal) => Promise<T>): Promise<T> {
  const stop = new AbortController()
  runningJobs.set(id, stop)
  try {
    return await work(stop.signal)
  } finally {
    if (runningJobs.get(id) === stop) runningJobs.delete(id)
  }
}

/** The next try is to find the name free. A folder that holds anything stays. */
function giveBackFolder(directory: string): void {
  try {
    rmdirSync(directory)
  } catch {
    // It is not empty, or the user was quicker.
  }
}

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

  const profile = resolveExportProfile(request)
  const job: Job = {
    page,
    id,
    variants,
    batchMusic,
    profile,
    logFailure: (index, message) => console.warn(`[mix-export] 混剪成片 ${index} 导出失败：${message}`),
    deliver: async (variant, { filePath }) => {
      if (request.tempOnly) return
      // A batch takes long: its folder may have been renamed or removed meanwhile.
      await makeFolder(directory)
      await copyIntoFolder(filePath, directory, sanitizeFilename(`${variantLabelOf(variant)}.mp4`))
    },
  }
  const giveBack = () => request.outputDirectory && giveBackFolder(directory)
  // The application may be closed meanwhile.
  process.once('exit', giveBack)
  const result = await cancellable(id, async (cancelled) => {
    const tellDownload = (downloadPercent: number) => {
      const counts = { completed: 0, total: variants.length, seconds: 0, stage: 'downloading' as const }
      const progress = progressOf(variants[0], profile, { ...counts, downloadPercent })
      sendTo(page, onComposeProgress, { ...progress, jobId: id })
    }
    await prefetchBatchMediaInputs(variants, batchMusic, tellDownload, cancelled)
    return renderAll(job, cancelled)
  }).finally(() => process.off('exit', giveBack))
  if (!result.items.length) giveBack()
  return { ok: true, exported: result.items.length, directory, ...result }
}

/** Films for the composition folder only, in one of the two fixed profiles. */
export async function composeBatch(page: Page, request: ComposeBatchRequest): Promise<ComposeBatchResult> {
  const variants = listOf(request?.variants).slice(0, MAX_BATCH_VARIANTS)
  if (!variants.length) return { ok: false, error: '没有可合成的视频组合' }
  const folder = getCompositionFolder()
  await mkdir(folder, { recursive: true })
  await pruneCompositionFolder(folder)
  const job: Job = {
    page,
    id: idOf(request.jobId),
    variants,
    batchMusic: listOf(request.bgmClips),
    profile: RENDER_PROFILES[request.profile === 'export' ? 'export' : 'preview'],
    logFailure: (index, message) => console.warn(`[mix-compose] 混剪成片 ${index} 合成失败：${message}`),
    deliver: async () => undefined,
  }
  const result = await cancellable(job.id, (cancelled) => renderAll(job, cancelled))
  return { ok: true, ...result }
}
