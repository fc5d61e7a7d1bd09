// Makes one variant into a film: one FFmpeg run for picture and sound, then its cover.
import { mkdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { coverFrameTimeFor } from '../../../common/cover-frame'
import { resolveExportContentMetrics } from '../../../common/export-settings'
import type { CompositionItem } from '../../../common/records/compose'
import type { ExportVariant, VariantBgmClip } from '../../../common/records/variant'
import { toCompositionMediaUrl } from '../composition-folder'
import { embedVideoCover, extractVideoCoverWebp } from '../covers'
import { FfmpegExecutionError } from '../ffmpeg-stderr'
import { collectSources } from './collect-sources'
import { type EncoderLabel, runEncodedFfmpeg } from './encode'
import { buildFilmGraph, type FilmGraph } from './film-graph'
import { withGraphArgs } from './graph-option'
import type { RenderProfile } from './profiles'
import type { RenderSources } from './sources'
import { prepareTexts } from './texts/add-texts'

export type RenderStage = 'downloading' | 'rendering'

export interface RenderReports {
  /** Seconds of the film that are encoded; starts anew when a run is repeated. */
  onProgress(seconds: number): void
  onStage(stage: RenderStage, fraction: number): void
}

interface FilmFiles {
  film: string
  cover: string
  /** Removed after a success; after a failure it tells what was asked of FFmpeg. */
  workFolder: string
}

function filesOf({ index }: ExportVariant, folder: string): FilmFiles {
  const name = `${index}-${Date.now()}`
  return {
    film: path.join(folder, `quorix-mix-${name}.mp4`),
    cover: path.join(folder, `quorix-mix-${name}-cover.webp`),
    workFolder: path.join(folder, `.quorix-subtitles-${name}`),
  }
}

async function encodeFilm(
  { inputArgs, text, picture, sound }: FilmGraph,
  { film, workFolder }: FilmFiles,
  profile: RenderProfile,
  duration: number,
  onProgress: (seconds: number) => void,
): Promise<EncoderLabel> {
  const script = path.join(workFolder, 'filters.txt')
  await writeFile(script, text)
  const soundArgs = sound ? ['-map', `[${sound}]`, '-c:a', 'aac', '-ar', '48000', '-ac', '2'] : ['-an']
  const outputArgs = ['-pix_fmt', 'yuv420p', '-movflags', '+faststart', '-t', String(duration), '-progress', 'pipe:2']
  return withGraphArgs(script, text, (graphArgs) => {
    const baseArgs = [...inputArgs, ...graphArgs, '-map', `[${picture}]`, ...soundArgs]
    return runEncodedFfmpeg(baseArgs, outputArgs, film, profile, duration, onProgress)
  })
}

/** A film without a cover is still a film. */
async function makeCovers({ film, cover }: FilmFiles, index: number, profile: RenderProfile) {
  const time = coverFrameTimeFor(index)
  const coverUrl = await extractVideoCoverWebp(film, cover, time).then(
    () => toCompositionMediaUrl(cover),
    () => undefined,
  )
  if (profile.name === 'export' && profile.encodeSpeed !== 'fast')
    await embedVideoCover(film, time).catch((failure) =>
      console.warn('[mix-export] 写入内嵌封面失败（不影响成片）', failure),
    )
  return coverUrl
}

async function makeFilm(
  { durationSeconds: duration, textClips = [] }: ExportVariant,
  sources: RenderSources,
  files: FilmFiles,
  profile: RenderProfile,
  { onProgress, onStage }: RenderReports,
): Promise<EncoderLabel> {
  await mkdir(files.workFolder, { recursive: true })
  const stage = { ...resolveExportContentMetrics(profile), profile, duration }
  const textFilter = await prepareTexts(textClips, stage, files.workFolder)
  const graph = buildFilmGraph(sources, profile, duration, textFilter)
  onStage('rendering', 0)
  return encodeFilm(graph, files, profile, duration, onProgress)
}

/** `folder` is the composition folder. Fails with a text for the user. */
export async function renderVariant(
  variant: ExportVariant,
  batchMusic: readonly VariantBgmClip[],
  folder: string,
  profile: RenderProfile,
  reports: RenderReports,
): Promise<CompositionItem> {
  if (!variant.segments?.length) throw new Error(`混剪成片 ${variant.index} 没有可用视频段`)
  const sources = await collectSources(variant, batchMusic, profile.fps, (fraction) =>
    reports.onStage('downloading', fraction),
  )
  const files = filesOf(variant, folder)
  try {
    const encoder = await makeFilm(variant, sources, files, profile, reports)
    const coverUrl = await makeCovers(files, variant.index, profile)
    await rm(files.workFolder, { recursive: true, force: true }).catch(() => undefined)
    return {
      id: variant.id,
      index: variant.index,
      durationSeconds: variant.durationSeconds,
      filePath: files.film,
      url: toCompositionMediaUrl(files.film),
      coverUrl,
      profile: profile.name,
      width: profile.width,
      height: profile.height,
      encoder,
    }
  } catch (failure) {
    const details = failure instanceof FfmpegExecutionError ? `\n${failure.stderr}` : ''
    console.warn(`[mix-export] 导出失败，滤镜脚本保留在：${path.join(files.workFolder, 'filters.txt')}${details}`)
    throw failure
  }
}
