// Makes one variant into a film: one FFmpeg run for picture, sound and cover.
import { mkdir, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { coverFrameTimeFor } from '../../../common/cover-frame'
import type { CompositionItem } from '../../../common/records/compose'
import type { ExportVariant, VariantBgmClip } from '../../../common/records/variant'
import { describeFailure } from '../../core/failures'
import { getCompositionFolder, toCompositionMediaUrl } from '../composition-folder'
import { FfmpegExecutionError } from '../ffmpeg-stderr'
import { isWebpFile, webpOutput } from '../webp'
import { collectSources } from './collect-sources'
import { type EncoderLabel, runEncodedFfmpeg } from './encode'
import { buildFilmGraph, type FilmGraph } from './film-graph'
import { withGraphArgs } from './graph-option'
import type { RenderProfile } from './profiles'
import type { RenderSources } from './sources'
import { stageOf } from './stage'
import { prepareTexts } from './texts/add-texts'
import type { FilmFonts } from './texts/film-fonts'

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

const removeFolder = (folder: string) => rm(folder, { recursive: true, force: true }).catch(() => undefined)

const COVER_QUALITY = 80
/** The film waits for its cover: a little larger, it is there sooner. */
const COVER_EFFORT = ['-compression_level', '1']
const THUMBNAIL_QUALITY = 3

function filesOf({ index }: ExportVariant): FilmFiles {
  const folder = getCompositionFolder()
  const name = `${index}-${Date.now()}`
  return {
    film: path.join(folder, `quorix-mix-${name}.mp4`),
    cover: path.join(folder, `quorix-mix-${name}-cover.webp`),
    workFolder: path.join(folder, `.quorix-subtitles-${name}`),
  }
}

/** The thumbnail is the film's second video stream, after everything that is said of the first. */
const thumbnailArgs = [
  ...['-c:v:1', 'mjpeg', '-q:v:1', String(THUMBNAIL_QUALITY), '-pix_fmt:v:1', 'yuvj420p'],
  ...['-disposition:v:1', 'attached_pic'],
]

async function encodeFilm(
  graph: FilmGraph,
  { film, cover, workFolder }: FilmFiles,
  profile: RenderProfile,
  duration: number,
  onProgress: (seconds: number) => void,
): Promise<EncoderLabel> {
  const script = path.join(workFolder, 'filters.txt')
  await writeFile(script, graph.text)
  const withThumbnail = graph.thumbnail !== undefined
  const coverFile = ['-map', `[${graph.cover}]`, '-frames:v', '1', ...COVER_EFFORT, ...webpOutput(COVER_QUALITY, cover)]
  const streams = [
    ...['-map', `[${graph.picture}]`],
    ...(graph.sound ? ['-map', `[${graph.sound}]`, '-c:a', 'aac', '-ar', '48000', '-ac', '2'] : ['-an']),
    ...(withThumbnail ? ['-map', `[${graph.thumbnail}]`] : []),
  ]
  const outputArgs = [
    ...['-pix_fmt:v:0', 'yuv420p', ...(withThumbnail ? thumbnailArgs : [])],
    ...['-movflags', '+faststart', '-t', String(duration), '-progress', 'pipe:2'],
  ]
  return withGraphArgs(script, graph.text, (graphArgs) =>
    runEncodedFfmpeg(
      [...graph.inputArgs, ...graphArgs, ...coverFile, ...streams],
      outputArgs,
      film,
      profile,
      duration,
      onProgress,
    ),
  )
}

async function makeFilm(
  { index, durationSeconds: duration, textClips = [] }: ExportVariant,
  sources: RenderSources,
  files: FilmFiles,
  profile: RenderProfile,
  fonts: FilmFonts,
  { onProgress, onStage }: RenderReports,
): Promise<EncoderLabel> {
  await mkdir(files.workFolder, { recursive: true })
  const stage = stageOf(profile, duration)
  const texts = await prepareTexts(textClips, stage, files.workFolder, fonts)
  const graph = buildFilmGraph(sources, stage, {
    texts,
    coverSeconds: Math.min(coverFrameTimeFor(index), Math.max(0, duration - 0.1)),
    hasThumbnail: profile.name === 'export' && profile.encodeSpeed !== 'fast',
  })
  onStage('rendering', 0)
  return encodeFilm(graph, files, profile, duration, onProgress)
}

/** The film lies in the composition folder. Fails with a text for the user. */
export async function renderVariant(
  variant: ExportVariant,
  batchMusic: readonly VariantBgmClip[],
  profile: RenderProfile,
  fonts: FilmFonts,
  reports: RenderReports,
): Promise<CompositionItem> {
  if (!variant.segments?.length) throw new Error(`混剪成片 ${variant.index} 没有可用视频段`)
  const sources = await collectSources(variant, batchMusic, profile.fps, (fraction) =>
    reports.onStage('downloading', fraction),
  )
  const files = filesOf(variant)
  try {
    const encoder = await makeFilm(variant, sources, files, profile, fonts, reports)
    await removeFolder(files.workFolder)
    return {
      id: variant.id,
      index: variant.index,
      durationSeconds: variant.durationSeconds,
      filePath: files.film,
      url: toCompositionMediaUrl(files.film),
      coverUrl: (await isWebpFile(files.cover)) ? toCompositionMediaUrl(files.cover) : undefined,
      profile: profile.name,
      width: profile.width,
      height: profile.height,
      encoder,
    }
  } catch (failure) {
    const details = failure instanceof FfmpegExecutionError ? `\n${failure.stderr}` : ''
    console.warn(`[mix-export] 导出失败，滤镜脚本保留在：${path.join(files.workFolder, 'filters.txt')}${details}`)
    throw describeFailure(failure)
  }
}
