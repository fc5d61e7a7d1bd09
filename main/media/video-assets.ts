import { readdir } from 'node:fs/promises'
import path from 'node:path'
import type { SpriteIndex } from '../../common/records/compose'
import { extractVideoCoverWebp } from './covers'
import { mediaInput } from './media-input'
import { runFfmpegBuffered, runFfprobe } from './run-ffmpeg'
import { isWebpFile, webpOutput, writeWebp } from './webp'
import { ensureAssetWorkDir, keepOnSuccess } from './work-folders'

export const THUMB_W = 180
export const THUMB_H = 320
const TILE_COLS = 5
const TILE_ROWS = 5
const TILE_CAPACITY = TILE_COLS * TILE_ROWS
const WEBP_QUALITY = 94
const COVER_QUALITY = 80
const SHORT_SECONDS = 30

export interface VideoAssets {
  coverPath: string
  /** In sheet order. */
  spritePaths: string[]
  index: SpriteIndex
  workDir: string
}

/** Seconds between two thumbnails; a long video gets about 200 of them. */
export function chooseSpriteInterval(durationSec: number): number {
  if (durationSec <= 30) return 1
  if (durationSec <= 120) return 3
  if (durationSec <= 600) return 8
  return Math.max(15, Math.ceil(durationSec / 200))
}

/** Fills a thumbnail's cell and cuts off what stands over. */
const thumbScaleCropFilter = () =>
  `scale=${THUMB_W}:${THUMB_H}:force_original_aspect_ratio=increase,crop=${THUMB_W}:${THUMB_H}`

const milliseconds = (seconds: number) => Number(seconds.toFixed(3))

/** `images` stays empty: the sheets' addresses are known once they are published. */
export function buildSpriteIndex(duration: number, interval: number): SpriteIndex {
  const count = Math.max(1, Math.ceil(duration / interval))
  const frames = Array.from({ length: count }, (_, index) => {
    const cell = index % TILE_CAPACITY
    return {
      index,
      time: milliseconds(index * interval),
      x: (cell % TILE_COLS) * THUMB_W,
      y: Math.floor(cell / TILE_COLS) * THUMB_H,
      sheet: Math.floor(index / TILE_CAPACITY),
    }
  })
  return {
    duration: milliseconds(duration),
    interval,
    thumbWidth: THUMB_W,
    thumbHeight: THUMB_H,
    columns: TILE_COLS,
    rows: TILE_ROWS,
    images: [],
    frames,
  }
}

/** What a video needs to be known of before its pictures are made. */
export interface VideoAssetPlan {
  sourcePath: string
  duration: number
  interval: number
  /** The most sheets that there can be. */
  sheetCount: number
  /** The file carries a cover picture of its own. */
  hasPicture: boolean
}

interface Described {
  format?: { duration?: string }
  streams?: { disposition?: { attached_pic?: number } }[]
}

export async function planVideoAssets(sourcePath: string, durationHint = 0): Promise<VideoAssetPlan> {
  const entries = 'format=duration:stream_disposition=attached_pic'
  const { stdout } = await runFfprobe([
    '-v',
    'error',
    '-show_entries',
    entries,
    '-of',
    'json',
    ...mediaInput(sourcePath),
  ])
  const { format, streams = [] }: Described = JSON.parse(stdout)
  const duration = durationHint > 0 ? durationHint : Number(format?.duration)
  if (!(duration > 0)) throw new Error('无法获取视频时长')
  const interval = chooseSpriteInterval(duration)
  const sheetCount = Math.ceil(Math.ceil(duration / interval) / TILE_CAPACITY)
  const hasPicture = streams.some(({ disposition }) => disposition?.attached_pic)
  return { sourcePath, duration, interval, sheetCount, hasPicture }
}

/** Cover and sheets come from one run: starting the program costs more than a short video's pictures. */
async function drawPictures(
  plan: VideoAssetPlan,
  coverPath: string,
  workDir: string,
  signal?: AbortSignal,
): Promise<void> {
  const { sourcePath, duration, interval, hasPicture } = plan
  if (hasPicture) await extractVideoCoverWebp(sourcePath, coverPath)
  const cover = ['-map', '0:v:0', '-frames:v', '1', ...webpOutput(COVER_QUALITY, coverPath)]
  // Rounded otherwise, every cell shows the picture half an interval behind its time.
  const filter = `fps=1/${interval}:round=up,${thumbScaleCropFilter()},tile=${TILE_COLS}x${TILE_ROWS}`
  // A percent sign in the folder's own name must not count as the number's place.
  const pattern = path.join(workDir.replaceAll('%', '%%'), 'sprite_%03d.webp')
  const sheets = ['-map', '0:v:0', '-vf', filter, '-c:v', 'libwebp', '-quality', String(WEBP_QUALITY), pattern]
  // Short clips come in numbers and are drawn side by side; more threads for each only stand in each other's way.
  const threads = duration <= SHORT_SECONDS ? ['-threads', '1'] : []
  const source = [...threads, ...mediaInput(sourcePath)]
  await runFfmpegBuffered(['-y', '-v', 'error', ...source, ...(hasPicture ? [] : cover), ...sheets], signal)
  if (!(await isWebpFile(coverPath))) throw new Error('封面生成失败')
}

async function findSheets(coverPath: string, workDir: string): Promise<string[]> {
  const sheets = (await readdir(workDir)).filter((name) => /^sprite_\d+\.webp$/i.test(name)).sort()
  if (sheets.length) return sheets.map((name) => path.join(workDir, name))
  const only = path.join(workDir, 'sprite_001.webp')
  const cell = [...mediaInput(coverPath), '-vf', thumbScaleCropFilter(), ...webpOutput(WEBP_QUALITY, only)]
  await writeWebp(cell, only, '封面生成失败')
  return [only]
}

/** Cover and thumbnail sheets of a video. The caller removes `workDir`. */
export async function makeVideoAssets(plan: VideoAssetPlan, signal?: AbortSignal): Promise<VideoAssets> {
  return keepOnSuccess(await ensureAssetWorkDir('video'), async (workDir) => {
    const coverPath = path.join(workDir, 'cover.webp')
    await drawPictures(plan, coverPath, workDir, signal)
    const spritePaths = await findSheets(coverPath, workDir)
    return { coverPath, spritePaths, index: buildSpriteIndex(plan.duration, plan.interval), workDir }
  })
}

export const prepareVideoAssets = async (sourcePath: string, durationHint = 0): Promise<VideoAssets> =>
  makeVideoAssets(await planVideoAssets(sourcePath, durationHint))
