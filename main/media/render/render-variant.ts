// Makes one variant into a film: brings its files, prepares its texts and has it encoded.
import { mkdir, rm } from 'node:fs/promises'
import path from 'node:path'
import { coverFrameTimeFor } from '../../../common/cover-frame'
import type { CompositionItem } from '../../../common/records/compose'
import type { ExportVariant, VariantBgmClip } from '../../../common/records/variant'
import { describeFailure } from '../../core/failures'
import { waitFor } from '../../core/waiting'
import { getCompositionFolder, toCompositionMediaUrl } from '../composition-folder'
import { FfmpegExecutionError } from '../ffmpeg-stderr'
import { isWebpFile } from '../webp'
import { collectSources } from './collect-sources'
import type { EncoderLabel } from './encode'
import { type FilmFiles, makeFilm } from './make-film'
import type { RenderProfile } from './profiles'
import type { RenderSources } from './sources'
import { type Stage, stageOf } from './stage'
import { prepareTexts } from './texts/add-texts'
import type { FilmFonts } from './texts/film-fonts'

export type RenderStage = 'downloading' | 'rendering'

/**
 * `onStage` announces rendering once, with 0; from then on progress comes through `onProgress`, in
 * seconds rather than as a fraction.
 */
export interface RenderReports {
  /** Seconds of the film that are encoded. */
  onProgress(seconds: number): void
  onStage(stage: RenderStage, fraction: number): void
}

/**
 * Swallows failures, so that tidying up neither spoils a finished film nor hides the error that
 * led here.
 */
const removeQuietly = (place: string) => rm(place, { recursive: true, force: true }).catch(() => undefined)

/** Films that are begun at the same moment get names of their own. */
async function claimFiles(index: number): Promise<FilmFiles> {
  const folder = getCompositionFolder()
  for (let stamp = Date.now(); ; stamp++) {
    const name = `${index}-${stamp}`
    const workFolder = path.join(folder, `.quorix-subtitles-${name}`)
    try {
      // Not recursive on purpose: `mkdir` then fails on an existing folder, which makes creating
      // it the claim. If stamp 1000 is taken, 1001 is tried. Any other failure ends the loop,
      // which would otherwise never stop.
      await mkdir(workFolder)
    } catch (failure) {
      if ((failure as NodeJS.ErrnoException).code === 'EEXIST') continue
      throw failure
    }
    // Film and cover share the claimed name, so the folder reserves theirs as well.
    const film = path.join(folder, `quorix-mix-${name}.mp4`)
    return { film, cover: film.replace(/\.mp4$/, '-cover.webp'), workFolder }
  }
}

/** A film is as long as its segments, like its preview. */
function stageFor({ segments }: RenderSources, profile: RenderProfile): Stage {
  // Tails are left out, as they run while the next segment is already shown. Segments of 90 and 60
  // frames at 30 fps make 5 s.
  const frames = segments.reduce((sum, { shown }) => sum + shown, 0)
  return stageOf(profile, frames / profile.fps)
}

async function encode(
  { index, textClips = [] }: ExportVariant,
  sources: RenderSources,
  stage: Stage,
  files: FilmFiles,
  fonts: FilmFonts,
  { onProgress, onStage }: RenderReports,
  { number, signal }: Turn,
): Promise<EncoderLabel> {
  const { profile, duration } = stage
  const texts = await prepareTexts(textClips, stage, files.workFolder, fonts)
  // Stays 0.1 s clear of the end, so that a short film has a frame for its cover: with 1 s at 30
  // fps, a later time becomes 0.9 s, frame 27. Below 0.1 s it is frame 0.
  const coverSeconds = Math.min(coverFrameTimeFor(index), Math.max(0, duration - 0.1))
  const settings = {
    texts,
    coverFrame: Math.floor(coverSeconds * profile.fps),
    hasThumbnail: profile.name === 'export' && profile.encodeSpeed !== 'fast',
  }
  onStage('rendering', 0)
  return makeFilm({ number, sources, stage, settings, files, signal, onProgress })
}

interface Turn {
  number: number
  signal: AbortSignal
}
/**
 * Shared by all calls. The encode queues receive it as the film's number, and lower ones go first.
 */
let begun = 0

/** The film lies in the composition folder. Fails with a text for the user. */
export async function renderVariant(
  variant: ExportVariant,
  batchMusic: readonly VariantBgmClip[],
  profile: RenderProfile,
  fonts: FilmFonts,
  reports: RenderReports,
  signal = new AbortController().signal,
): Promise<CompositionItem> {
  // Taken before the downloads, so films keep the order in which they were begun, whichever has
  // its files first.
  const turn = { number: begun++, signal }
  if (!variant.segments?.length) throw new Error(`混剪成片 ${variant.index} 没有可用视频段`)
  const collecting = collectSources(variant, batchMusic, profile.fps, (fraction) =>
    reports.onStage('downloading', fraction),
  )
  // An abort ends the wait here, before a work folder is claimed, so there is none to remove.
  const sources = await waitFor(collecting, signal)
  const stage = stageFor(sources, profile)
  const files = await claimFiles(variant.index)
  try {
    const encoder = await encode(variant, sources, stage, files, fonts, reports, turn)
    // `makeFilm` has already deleted parts and sound; this takes the scripts and whatever else is
    // left.
    await removeQuietly(files.workFolder)
    return {
      id: variant.id,
      index: variant.index,
      durationSeconds: stage.duration,
      filePath: files.film,
      url: toCompositionMediaUrl(files.film),
      coverUrl: (await isWebpFile(files.cover)) ? toCompositionMediaUrl(files.cover) : undefined,
      profile: profile.name,
      width: profile.width,
      height: profile.height,
      encoder,
    }
  } catch (failure) {
    // A failed film leaves neither a film nor a cover behind.
    await Promise.all([files.film, files.cover].map(removeQuietly))
    // After an abort the work folder goes too. After other failures it stays, and the warning
    // names it, so that the filter scripts can be examined.
    if (signal.aborted) await removeQuietly(files.workFolder)
    else {
      const details = failure instanceof FfmpegExecutionError ? `\n${failure.stderr}` : ''
      console.warn(`[mix-export] 导出失败，滤镜脚本保留在：${files.workFolder}${details}`)
    }
    throw describeFailure(failure)
  }
}
