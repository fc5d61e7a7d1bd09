// Size, rate and encoder settings of a film.
import { availableParallelism } from 'node:os'
import { clampExportBitrate, clampExportFps, DEFAULT_EXPORT_FPS, evenDim } from '../../../common/export-settings'
import type { ExportCompositionsRequest } from '../../../common/records/compose'

export interface RenderProfile {
  name: 'preview' | 'export'
  width: number
  height: number
  fps: number
  /** Empty when the encoders run on quality. */
  bitrateArgs: string[]
  /** Of the software encoder, the bitrate included. */
  softwareArgs: string[]
  encodeSpeed?: 'fast' | 'normal'
}

/** By itself the encoder takes half as many again, and gets into the way of the decoders and of itself. */
const ENCODER_THREADS = String(availableParallelism())

const x264 = (preset: string, quality: number) => [
  ...['-c:v', 'libx264', '-preset', preset, '-crf', String(quality)],
  ...['-threads:v:0', ENCODER_THREADS],
]

export const RENDER_PROFILES: Readonly<Record<RenderProfile['name'], RenderProfile>> = {
  preview: {
    name: 'preview',
    width: 540,
    height: 960,
    fps: DEFAULT_EXPORT_FPS,
    bitrateArgs: [],
    softwareArgs: x264('ultrafast', 28),
  },
  export: {
    name: 'export',
    width: 1080,
    height: 1920,
    fps: DEFAULT_EXPORT_FPS,
    bitrateArgs: [],
    softwareArgs: x264('veryfast', 20),
  },
}

export function buildBitrateArgs(kbps: number): string[] {
  const rate = clampExportBitrate(kbps)
  return ['-b:v', `${rate}k`, '-maxrate', `${rate}k`, '-bufsize', `${2 * rate}k`]
}

/** A key frame each second, so that players seek quickly. */
export function seekFriendlyGopArgs(fps: number): string[] {
  const frames = String(Math.max(15, fps > 0 ? Math.round(fps) : 30))
  return ['-g', frames, '-keyint_min', frames]
}

type ExportSettings = Pick<
  ExportCompositionsRequest,
  'outputWidth' | 'outputHeight' | 'fps' | 'bitrateKbps' | 'encodeSpeed'
>

export function resolveExportProfile(request: ExportSettings): RenderProfile {
  const usual = RENDER_PROFILES.export
  const { outputWidth = 0, outputHeight = 0, bitrateKbps = 0 } = request
  const encodeSpeed = request.encodeSpeed === 'fast' ? 'fast' : 'normal'
  const bitrateArgs = bitrateKbps > 0 ? buildBitrateArgs(bitrateKbps) : []
  return {
    name: 'export',
    width: outputWidth > 0 ? evenDim(outputWidth) : usual.width,
    height: outputHeight > 0 ? evenDim(outputHeight) : usual.height,
    fps: clampExportFps(request.fps ?? DEFAULT_EXPORT_FPS),
    bitrateArgs,
    softwareArgs: [...(encodeSpeed === 'fast' ? x264('ultrafast', 23) : usual.softwareArgs), ...bitrateArgs],
    encodeSpeed,
  }
}
