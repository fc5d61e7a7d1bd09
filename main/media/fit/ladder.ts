import { rm } from 'node:fs/promises'
import { fileBytes, formatMediaBytes } from '../file-bytes'
import { probeMediaCodecs } from '../probe'
import type { FitQuality } from './video-plan'

export interface FitMediaRequest {
  /** "video", "audio", or anything else for an image. */
  kind: string
  path: string
  /** The name that it is uploaded under. */
  fileName: string
  maxBytes: number
  /** Of videos; balanced unless given. */
  quality?: FitQuality
  onPhase?: (label: string) => void
  /** Ends the work on videos and sounds. */
  signal?: AbortSignal
}
export interface FitMediaResult {
  path: string
  fileName: string
  bytes: number
  sourceBytes: number
  compressed: boolean
  method: 'none' | 'remux' | 'transcode' | 'image'
  /** Holds the smaller file; the caller removes it. */
  workDir?: string
  width?: number
  height?: number
  durationSec?: number
  bitrateKbps?: number
  encoder?: string
}

/** What a rung knows of its output besides the file. */
export interface Compressed {
  method: FitMediaResult['method']
  encoder?: string
  /** Stand in when the output can't be probed. */
  width?: number
  height?: number
  durationSec?: number
}
export type Compress = (request: FitMediaRequest, outputPath: string) => Promise<Compressed>

export const overLimitError = (maxBytes: number, actualBytes: number): Error =>
  new Error(`压缩后仍超过 ${formatMediaBytes(maxBytes)}（实际 ${formatMediaBytes(actualBytes)}）`)

export function emitPhase({ onPhase }: FitMediaRequest, label: string): void {
  try {
    onPhase?.(label)
  } catch {
    // A page that can't show progress must not end the work.
  }
}

/** Whether the output is there and small enough; otherwise it is removed, so that the next rung starts clean. */
export async function fits(outputPath: string, maxBytes: number): Promise<{ ok: boolean; bytes: number }> {
  const bytes = await fileBytes(outputPath)
  const ok = bytes > 0 && bytes <= maxBytes
  if (!ok) await rm(outputPath, { force: true })
  return { ok, bytes }
}

const positive = (...values: (number | undefined)[]) => values.find((value) => value !== undefined && value > 0)

export async function describeCompressed(outputPath: string, bytes: number, made: Compressed) {
  const probe = await probeMediaCodecs(outputPath).catch(() => undefined)
  const duration = positive(probe?.durationSec, made.durationSec)
  return {
    method: made.method,
    encoder: made.encoder,
    width: positive(probe?.width, made.width),
    height: positive(probe?.height, made.height),
    durationSec: duration && Number(duration.toFixed(1)),
    bitrateKbps: duration && Math.round((bytes * 8) / duration / 1000),
  }
}
