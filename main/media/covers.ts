import { rename } from 'node:fs/promises'
import path from 'node:path'
import { onceFree } from '../../common/once-free.mjs'
import { fileBytes } from './file-bytes'
import { mediaInput } from './media-input'
import { runFfmpegBuffered } from './run-ffmpeg'
import { webpOutput, writeWebp } from './webp'
import { besideFile, ensureAssetWorkDir, keepOnSuccess } from './work-folders'

const COVER_QUALITY = 80
const QUIET = ['-y', '-v', 'error']

const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  )
const wholeLimit = (width: number) => Math.max(0, Math.trunc(width) || 0)

/** Picks one frame, made narrower when the video is wider than the limit; 0 means no limit. */
function frameArgs(sourcePath: string, atSeconds: number, maxWidth: number): string[] {
  const size = `'min(${maxWidth},iw)':'if(gt(iw,${maxWidth}),-2,ih)'`
  const scale = maxWidth > 0 ? ['-vf', `scale=${size}:flags=lanczos`] : []
  return ['-ss', Math.max(0, atSeconds).toFixed(6), ...mediaInput(sourcePath), ...scale, '-frames:v', '1']
}

export async function captureFrameWebp(
  sourcePath: string,
  outputPath: string,
  atSeconds: number,
  maxWidth = 0,
): Promise<void> {
  const frame = frameArgs(sourcePath, atSeconds, maxWidth)
  await writeWebp([...frame, ...webpOutput(COVER_QUALITY, outputPath)], outputPath, '封面生成失败')
}

/** Takes out the cover picture that a file carries; false when it has none. */
export async function tryExtractEmbeddedCover(sourcePath: string, outputPath: string): Promise<boolean> {
  const pictures = ['-map', '0:v', '-map', '-0:V', '-c', 'copy']
  const ended = await succeeds(runFfmpegBuffered([...QUIET, ...mediaInput(sourcePath), ...pictures, outputPath]))
  return ended && (await fileBytes(outputPath)) > 0
}

/**
 * A still of a video. A time above 0 means that frame; otherwise, and when there is no such frame,
 * the file's own cover picture goes before its first frame.
 */
export function extractVideoCoverWebp(
  sourcePath: string,
  outputPath: string,
  atSeconds = 0,
  { maxWidth = 0 }: { maxWidth?: number } = {},
): Promise<void> {
  const limit = wholeLimit(maxWidth)
  return besideFile(outputPath, '.cover-work-', async (folder) => {
    const draft = path.join(folder, 'cover.webp')
    const embedded = path.join(folder, 'embedded.jpg')
    const captured = atSeconds > 0 && (await succeeds(captureFrameWebp(sourcePath, draft, atSeconds, limit)))
    if (!captured) {
      if (await tryExtractEmbeddedCover(sourcePath, embedded))
        await writeWebp([...mediaInput(embedded), ...webpOutput(COVER_QUALITY, draft)], draft, '封面生成失败')
      else await captureFrameWebp(sourcePath, draft, 0, limit)
    }
    await onceFree(() => rename(draft, outputPath))
  })
}

export async function imageToCoverWebp(sourcePath: string, outputPath: string): Promise<void> {
  const picture = ['-frames:v', '1', '-vf', 'scale=640:-2:force_original_aspect_ratio=decrease']
  const args = [...mediaInput(sourcePath), ...picture, ...webpOutput(COVER_QUALITY, outputPath)]
  await writeWebp(args, outputPath, '图片封面生成失败')
}

export async function prepareImageAssets(sourcePath: string): Promise<{ coverPath: string; workDir: string }> {
  return keepOnSuccess(await ensureAssetWorkDir('image'), async (workDir) => {
    const coverPath = path.join(workDir, 'cover.webp')
    await imageToCoverWebp(sourcePath, coverPath)
    return { coverPath, workDir }
  })
}
