import { open, readFile, rm } from 'node:fs/promises'
import { mediaInput } from './media-input'
import { runFfmpegBuffered } from './run-ffmpeg'

/** The format is named because FFmpeg would number a name such as "sale%20days.webp". */
export const webpOutput = (quality: number, filePath: string): string[] => [
  ...['-c:v', 'libwebp', '-quality', String(quality)],
  ...['-f', 'webp', filePath],
]

/** Whether a picture came out: FFmpeg also ends well when there was no frame, and leaves a few bytes behind. */
export async function isWebpFile(filePath: string): Promise<boolean> {
  const file = await open(filePath).catch(() => undefined)
  if (!file) return false
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(12), 0, 12, 0)
    return bytesRead === 12 && buffer.toString('latin1', 0, 4) === 'RIFF' && buffer.toString('latin1', 8) === 'WEBP'
  } finally {
    await file.close()
  }
}

/** Fails with the text, and removes what was left, unless the run wrote a picture. */
export async function writeWebp(args: readonly string[], filePath: string, failureText: string): Promise<void> {
  await runFfmpegBuffered(['-y', '-v', 'error', ...args])
  if (await isWebpFile(filePath)) return
  await rm(filePath, { force: true })
  throw new Error(failureText)
}

/** Re-encodes an image for an upload with a size limit; answers the file's bytes. */
export async function encodeWebp(sourcePath: string, targetPath: string, quality: number): Promise<Buffer> {
  const settings = ['-frames:v', '1', '-lossless', '0', '-compression_level', '6']
  const args = [...mediaInput(sourcePath), ...settings, ...webpOutput(quality, targetPath)]
  await writeWebp(args, targetPath, '图片压缩失败')
  return readFile(targetPath)
}
