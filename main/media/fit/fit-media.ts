// Brings a file under a size limit with as little loss as it can.
import { stat } from 'node:fs/promises'
import path from 'node:path'
import { fileBytes, formatMediaBytes } from '../file-bytes'
import { stemOf } from '../normalize-upload'
import { ensureFitDir, keepOnSuccess } from '../work-folders'
import { compressAudio } from './fit-audio'
import { compressImage } from './fit-image'
import { compressVideo } from './fit-video'
import { describeCompressed, emitPhase, type FitMediaRequest, type FitMediaResult, overLimitError } from './ladder'

export type { FitMediaRequest, FitMediaResult }

const WAYS = {
  video: { compress: compressVideo, ending: 'mp4' },
  audio: { compress: compressAudio, ending: 'mp3' },
  image: { compress: compressImage, ending: 'webp' },
}
/**
 * The comparison also narrows the string to a key of the table, so an unknown kind takes the image
 * way instead of failing.
 */
const wayFor = (kind: string) => (kind === 'video' || kind === 'audio' ? WAYS[kind] : WAYS.image)

async function sourceBytesOf(filePath: string): Promise<number> {
  const found = await stat(filePath).catch(() => undefined)
  if (!found) throw new Error('源文件不存在或无法读取')
  return found.size
}

/** A file within the limit is answered as it is. */
export async function fitMediaToLimit(request: FitMediaRequest): Promise<FitMediaResult> {
  const { path: sourcePath, fileName, maxBytes } = request
  // Has to stand before the size check: with NaN that comparison is false, and even a tiny file
  // would be sent to a compressor.
  if (!(Number.isFinite(maxBytes) && maxBytes > 0)) throw new Error('文件大小上限无效')
  const sourceBytes = await sourceBytesOf(sourcePath)
  // A file of just the limit passes too. No workDir is given, as nothing was made that the caller
  // would have to remove.
  if (sourceBytes <= maxBytes)
    return { path: sourcePath, fileName, bytes: sourceBytes, sourceBytes, compressed: false, method: 'none' }

  return keepOnSuccess(await ensureFitDir(), async (workDir) => {
    const { compress, ending } = wayFor(request.kind)
    const newName = `${stemOf(fileName)}.${ending}`
    const output = path.join(workDir, newName)
    const made = await compress(request, output)
    const bytes = await fileBytes(output)
    if (!bytes) throw new Error('压缩失败：未生成输出文件')
    // Holds for whichever compressor ran, so a result from here on is within the limit.
    if (bytes > maxBytes) throw overLimitError(maxBytes, bytes)
    emitPhase(request, `压缩完成 ${formatMediaBytes(bytes)}`)
    // The bit rate is worked out from the measured bytes, and a size or length probed from the
    // output wins over the one in made.
    const facts = await describeCompressed(output, bytes, made)
    return { path: output, fileName: newName, bytes, sourceBytes, compressed: true, workDir, ...facts }
  })
}
