// Requests, progress and answers of rendering variants into films, and of the local media behind them.
import type { ExportVariant, VariantBgmClip } from './variant'

export interface ExportCompositionsRequest {
  /** Chosen by the page; a job without one can't be cancelled. */
  jobId?: string
  variants: ExportVariant[]
  bgmClips?: VariantBgmClip[]
  tempOnly?: boolean
  outputDirectory?: string
  folderName?: string
  outputWidth?: number
  outputHeight?: number
  fps?: number
  bitrateKbps?: number
  encodeSpeed?: 'fast' | 'normal'
}

export interface ComposeBatchRequest {
  jobId?: string
  variants: ExportVariant[]
  bgmClips?: VariantBgmClip[]
  profile?: 'preview' | 'export'
}

export interface ComposeProgress {
  completed: number
  total: number
  /** Seconds of the current film that are encoded. */
  seconds: number
  duration: number
  variantIndex: number
  stage: 'downloading' | 'rendering' | 'completed'
  /** From 0 to 1, only while inputs are fetched and as encoding begins. */
  downloadPercent?: number
  profile: 'preview' | 'export'
  jobId?: string
}

export interface CompositionItem {
  id: string
  index: number
  durationSeconds: number
  filePath: string
  url: string
  coverUrl?: string
  profile: 'preview' | 'export'
  width: number
  height: number
  encoder: string
}

export interface CompositionFailure {
  id: string
  index: number
  error: string
}

export type ComposeItemEvent =
  { jobId: string; ok: true; item: CompositionItem } | ({ jobId: string; ok: false } & CompositionFailure)

/** An answer that the page inspects: `ok` false carries a text, or `cancelled` when the user closed a dialog. */
export type Answer<T> = ({ ok: true } & T) | { ok: false; error?: string; cancelled?: boolean }

export type ExportCompositionsResult = Answer<{
  exported: number
  failures: CompositionFailure[]
  directory: string
  items: CompositionItem[]
  cancelled?: true
}>
export type ComposeBatchResult = Answer<{
  items: CompositionItem[]
  failures: CompositionFailure[]
  cancelled?: true
}>

export interface MediaCheckItem {
  id: string
  url?: string
  localPath?: string
}
export type MediaCheckResult =
  { id: string; ok: true; source: 'local' | 'remote' } | { id: string; ok: false; error: string }

export interface CoverFrameItem {
  key: string
  url: string
  atSeconds?: number
  materialId?: string
}

/** Thumbnails of a video: sheets of 5x5 cells of 180x320 pixels. */
export interface SpriteIndex {
  duration: number
  interval: number
  thumbWidth: number
  thumbHeight: number
  columns: number
  rows: number
  images: string[]
  frames: { index: number; time: number; x: number; y: number; sheet: number }[]
}

export interface WaveformIndex {
  type: 'waveform'
  duration: number
  width: number
  height: number
}
