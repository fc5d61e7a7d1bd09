// Makes a film out of its graphs: the picture in parts, the sound beside them, and all of it joined without encoding again.
import { rm, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { SoundLine } from '../../../common/film-sounds'
import { mediaInput } from '../media-input'
import { runFfprobe } from '../run-ffmpeg'
import { webpOutput } from '../webp'
import { besideFile } from '../work-folders'
import { type EncoderLabel, encodeWithBest } from './encode'
import { ENCODE_QUEUES } from './encode-queue'
import {
  buildJoinedSound,
  buildPartGraph,
  buildSoundGraph,
  type FilmSettings,
  type MediaGraph,
  type PartGraph,
  type SoundGraph,
} from './film-graph'
import { withGraphArgs } from './graph-option'
import { cutIntoParts, type FilmPart, partLength } from './parts'
import { type RunOptions, runFfmpeg } from './run-render'
import { soundsOf } from './sounds'
import type { RenderSources } from './sources'
import type { Stage } from './stage'
import { together } from './together'

/** A run that reports no progress for so long hangs. */
const STANDSTILL_MS = 60_000
const COVER_QUALITY = 80
/** The film waits for its cover: a little larger, it is there sooner. */
const COVER_EFFORT = ['-compression_level', '1']
const THUMBNAIL_QUALITY = 3

export interface FilmFiles {
  film: string
  cover: string
  /** Holds what the film is made of. */
  workFolder: string
}

export interface FilmOrder {
  /** Films with lower numbers are made first. */
  number: number
  sources: RenderSources
  stage: Stage
  settings: FilmSettings
  files: FilmFiles
  /** Ends the work and all programs that do it. */
  signal: AbortSignal
  /** Never goes back, also when a part is made again. */
  onProgress(seconds: number): void
}

const partFile = (part: number) => `part-${part}.mp4`
const SOUND_FILE = 'sound.m4a'
const THUMBNAIL_FILE = 'thumbnail.jpg'

/** Runs a graph whose text lies in a file of that name. */
async function runGraph(
  { inputArgs, text }: MediaGraph,
  script: string,
  outputArgs: readonly string[],
  options: RunOptions,
): Promise<number> {
  await writeFile(script, text)
  return withGraphArgs(script, text, (graphArgs) =>
    runFfmpeg([...inputArgs, ...graphArgs, ...outputArgs], { standstillMs: STANDSTILL_MS, ...options }),
  )
}

function stillArgs({ cover, thumbnail }: PartGraph, { cover: coverFile, workFolder }: FilmFiles): string[] {
  const one = (label: string) => ['-map', `[${label}]`, '-frames:v', '1']
  const picture = ['-c:v', 'mjpeg', '-q:v', String(THUMBNAIL_QUALITY), '-pix_fmt', 'yuvj420p']
  return [
    ...(cover ? [...one(cover), ...COVER_EFFORT, ...webpOutput(COVER_QUALITY, coverFile)] : []),
    ...(thumbnail ? [...one(thumbnail), ...picture, path.join(workFolder, THUMBNAIL_FILE)] : []),
  ]
}

const incomplete = (wanted: number, made: number) =>
  new Error(`成片不完整（应有 ${wanted} 帧，实际 ${made} 帧），请重试`)

async function encodePart(
  { sources, stage, settings, files }: FilmOrder,
  part: FilmPart,
  index: number,
  encoderArgs: readonly string[],
  options: RunOptions,
): Promise<void> {
  const { fps, bitrateArgs } = stage.profile
  const graph = buildPartGraph(sources, stage, part, settings)
  const picture = ['-map', `[${graph.picture}]`, '-an', ...encoderArgs, '-r', String(fps)]
  // At a fixed rate each film begins with some bits in reserve; with one for every part it would grow.
  if (part.from > 0 && bitrateArgs[1]) picture.push('-rc_init_occupancy', bitrateArgs[1])
  const file = path.join(files.workFolder, partFile(index))
  // The part comes first: its frames are those that are counted.
  const outputArgs = [...picture, '-pix_fmt:v:0', 'yuv420p', file, ...stillArgs(graph, files)]
  const frames = await runGraph(graph, path.join(files.workFolder, `part-${index}.txt`), outputArgs, options)
  if (frames !== part.to - part.from) throw incomplete(part.to - part.from, frames)
}

/** Windows keeps commands short, and the more sounds one reads, the longer each of them takes. */
export const soundsAtOnce = { most: 100 }

/** Of more sounds than one command may read, as many as that become one file. */
async function joinMany(
  lines: readonly SoundLine[],
  folder: string,
  run: (graph: SoundGraph, outputArgs: readonly string[]) => Promise<unknown>,
): Promise<SoundLine[]> {
  const files: SoundLine[] = []
  for (let first = 0; first < lines.length; first += soundsAtOnce.most) {
    // A format without a largest size.
    const file = path.join(folder, `${first}.w64`)
    const graph = buildJoinedSound(lines.slice(first, first + soundsAtOnce.most), file)
    await run(graph, ['-c:a', 'pcm_f32le', file])
    files.push(graph.joined)
  }
  return files
}

/** Answers whether there is any. */
async function encodeSound({ sources, stage, files }: FilmOrder, signal: AbortSignal): Promise<boolean> {
  const lines = soundsOf(sources, stage)
  if (!lines.length) return false
  const soundFile = path.join(files.workFolder, SOUND_FILE)
  const run = (graph: SoundGraph, outputArgs: readonly string[]) => {
    const script = path.join(files.workFolder, 'sound.txt')
    return runGraph(graph, script, ['-map', `[${graph.sound}]`, ...outputArgs], { signal, hasPictures: false })
  }
  await besideFile(soundFile, 'sounds-', async (folder) => {
    const few = lines.length > soundsAtOnce.most ? await joinMany(lines, folder, run) : lines
    const encode = ['-c:a', 'aac', '-ar', '48000', '-ac', '2', '-t', String(stage.duration)]
    await run(buildSoundGraph(few, stage), [...encode, soundFile])
  })
  return true
}

async function join(order: FilmOrder, parts: readonly FilmPart[], hasSound: boolean): Promise<void> {
  const { stage, settings, files, signal } = order
  const inFolder = (name: string) => path.join(files.workFolder, name)
  const list = inFolder('parts.txt')
  const lines = parts.map(({ from, to }, index) => {
    const seconds = (to - from) / stage.profile.fps
    return `file ${partFile(index)}\nduration ${seconds.toFixed(6)}\n`
  })
  await writeFile(list, lines.join(''))
  const others = [...(hasSound ? [SOUND_FILE] : []), ...(settings.hasThumbnail ? [THUMBNAIL_FILE] : [])]
  await runFfmpeg(
    [
      ...['-f', 'concat', '-i', list, ...others.flatMap((name) => ['-i', inFolder(name)])],
      ...['-map', '0:v', ...others.flatMap((_, index) => ['-map', String(index + 1)]), '-c', 'copy'],
      ...(settings.hasThumbnail ? ['-disposition:v:1', 'attached_pic'] : []),
      ...['-movflags', '+faststart', files.film],
    ],
    { signal },
  )
}

/** Opens the finished film as a player would: a disk that was full in the last moment leaves one that nothing can play. */
export async function assertComplete(film: string, frames: number, hasSound: boolean): Promise<void> {
  const entries = ['-show_entries', 'stream=codec_type,nb_frames', '-of', 'json']
  const { stdout } = await runFfprobe(['-v', 'error', ...entries, ...mediaInput(film)])
  const { streams = [] }: { streams?: { codec_type: string; nb_frames?: string }[] } = JSON.parse(stdout)
  const found = Number(streams.find(({ codec_type }) => codec_type === 'video')?.nb_frames ?? 0)
  if (found !== frames) throw incomplete(frames, found)
  if (hasSound && !streams.some(({ codec_type }) => codec_type === 'audio')) throw new Error('成片缺少声音，请重试')
}

/** The progress of all parts together. */
function progressOfParts({ stage, onProgress }: FilmOrder) {
  const encoded: number[] = []
  let furthest = 0
  return (part: number, frames: number) => {
    encoded[part] = frames
    const all = encoded.reduce((sum, count) => sum + count, 0)
    if (all <= furthest) return
    furthest = all
    onProgress(all / stage.profile.fps)
  }
}

export async function makeFilm(order: FilmOrder): Promise<EncoderLabel> {
  const { number, sources, stage, files, signal } = order
  const { profile } = stage
  const parts = cutIntoParts(sources.segments, partLength.seconds * profile.fps)
  const report = progressOfParts(order)
  const encodeParts = (stop: AbortSignal) =>
    encodeWithBest(profile, (encoderArgs, encoder) =>
      together(
        stop,
        parts.map((part, index) => (ended: AbortSignal) => {
          const options = { signal: ended, onFrames: (frames: number) => report(index, frames) }
          return ENCODE_QUEUES[encoder].run(number, () => encodePart(order, part, index, encoderArgs, options))
        }),
      ),
    )
  try {
    const [encoder, hasSound] = await together(signal, [encodeParts, (stop) => encodeSound(order, stop)])
    await join(order, parts, hasSound)
    await assertComplete(files.film, parts.at(-1)?.to ?? 0, hasSound)
    return encoder
  } finally {
    // Together they are as large as the film.
    const names = [...parts.map((_, index) => partFile(index)), SOUND_FILE]
    await Promise.all(
      names.map((name) => rm(path.join(files.workFolder, name), { force: true }).catch(() => undefined)),
    )
  }
}
