import { mediaInput } from '../media-input'
import { runFfmpegBuffered } from '../run-ffmpeg'
import { webpOutput } from '../webp'
import { type Compress, emitPhase, fits, overLimitError } from './ladder'
import { FF_BASE, FIT_MEDIA } from './settings'

const { imageQualities, imageMaxEdge, imageDownscaleEdges, imageDownscaleQuality } = FIT_MEDIA
const ATTEMPTS = [
  ...imageQualities.map((quality) => ({ quality, edge: imageMaxEdge, label: `压缩图片（质量 ${quality}）…` })),
  ...imageDownscaleEdges.map((edge) => ({
    quality: imageDownscaleQuality,
    edge,
    label: `压缩图片（长边 ${edge}px）…`,
  })),
]

export const compressImage: Compress = async (request, outputPath) => {
  const { path: sourcePath, maxBytes } = request
  let lastBytes = 0
  for (const { quality, edge, label } of ATTEMPTS) {
    emitPhase(request, label)
    const scale = `scale='min(${edge},iw)':'min(${edge},ih)':force_original_aspect_ratio=decrease`
    await runFfmpegBuffered([...FF_BASE, ...mediaInput(sourcePath), '-vf', scale, ...webpOutput(quality, outputPath)])
    const { ok, bytes } = await fits(outputPath, maxBytes)
    if (ok) return { method: 'image' }
    lastBytes = bytes
  }
  throw overLimitError(maxBytes, lastBytes)
}
