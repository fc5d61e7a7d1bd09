// Size, frame rate and bitrate of exported films, as the export dialogs offer them and the render accepts them.
import { clamp } from './numbers'
import { DESIGN_HEIGHT, DESIGN_WIDTH } from './text/measures'

export const EXPORT_FPS_PRESETS = [30, 50, 60] as const
export const DEFAULT_EXPORT_FPS = 30
export const EXPORT_BITRATE_MIN_KBPS = 1000
export const EXPORT_BITRATE_MAX_KBPS = 100000
export const DEFAULT_EXPORT_BITRATE_KBPS = 15000

/** The nearest preset; the lower one on a tie. */
export function clampExportFps(value: number): number {
  if (!Number.isFinite(value)) return DEFAULT_EXPORT_FPS
  return EXPORT_FPS_PRESETS.reduce<number>(
    (best, preset) => (Math.abs(preset - value) < Math.abs(best - value) ? preset : best),
    DEFAULT_EXPORT_FPS,
  )
}

export const clampExportBitrate = (value: number): number =>
  Number.isFinite(value) && value > 0
    ? clamp(Math.round(value), EXPORT_BITRATE_MIN_KBPS, EXPORT_BITRATE_MAX_KBPS)
    : DEFAULT_EXPORT_BITRATE_KBPS

export {
  clampExportBitrate as clampExportBitrateKbps,
  clampExportFps as normalizeExportFps,
  EXPORT_BITRATE_MAX_KBPS as MAX_EXPORT_BITRATE_KBPS,
  EXPORT_BITRATE_MIN_KBPS as MIN_EXPORT_BITRATE_KBPS,
  EXPORT_FPS_PRESETS as EXPORT_FPS_OPTIONS,
}

export interface FrameSize {
  width: number
  height: number
}

/** Where the portrait design frame lies in an output frame: at full height, centred. */
export interface ExportContentMetrics {
  /** Output pixels for each design pixel. */
  scale: number
  contentWidth: number
  leftOffset: number
}

export function resolveExportContentMetrics({ width, height }: FrameSize): ExportContentMetrics {
  const scale = height / DESIGN_HEIGHT
  const contentWidth = Math.min(width, Math.max(2, Math.round(DESIGN_WIDTH * scale)))
  return { scale, contentWidth, leftOffset: Math.round((width - contentWidth) / 2) }
}

/** H.264 takes even sizes only. */
export const evenDim = (value: number): number => Math.max(2, Math.floor(Math.round(value) / 2) * 2)

export interface AspectPreset {
  id: string
  label: string
  /** Width and height. */
  ratio: readonly [number, number]
}

export const DEFAULT_ASPECT_PRESET = '9:16'
const DEFAULT_ASPECT: AspectPreset = { id: DEFAULT_ASPECT_PRESET, label: '9:16', ratio: [9, 16] }
export const ASPECT_PRESETS: readonly AspectPreset[] = [
  DEFAULT_ASPECT,
  { id: '3:4', label: '3:4', ratio: [3, 4] },
  { id: '1:1', label: '1:1', ratio: [1, 1] },
  { id: '4:3', label: '4:3', ratio: [4, 3] },
  { id: '16:9', label: '16:9', ratio: [16, 9] },
]

export interface ExportResolution {
  id: string
  label: string
  shortEdge: number
}

export const DEFAULT_EXPORT_RESOLUTION = '1080p'
const DEFAULT_RESOLUTION: ExportResolution = { id: DEFAULT_EXPORT_RESOLUTION, label: '1080P', shortEdge: 1080 }
export const EXPORT_RESOLUTION_OPTIONS: readonly ExportResolution[] = [
  { id: '720p', label: '720P', shortEdge: 720 },
  DEFAULT_RESOLUTION,
  { id: '2k', label: '2K', shortEdge: 1440 },
]

export interface ExportVideoSettings {
  /** Id of an aspect preset. */
  ratio: string
  /** Id of a resolution option. */
  resolution: string
  fps: number
  bitrateKbps: number
}

export const DEFAULT_EXPORT_VIDEO: Readonly<ExportVideoSettings> = {
  ratio: DEFAULT_ASPECT_PRESET,
  resolution: DEFAULT_EXPORT_RESOLUTION,
  fps: DEFAULT_EXPORT_FPS,
  bitrateKbps: DEFAULT_EXPORT_BITRATE_KBPS,
}

/** Unknown ids count as the defaults. */
export function exportFrameSize({ ratio, resolution }: Pick<ExportVideoSettings, 'ratio' | 'resolution'>): FrameSize {
  const [across, down] = (ASPECT_PRESETS.find(({ id }) => id === ratio) ?? DEFAULT_ASPECT).ratio
  const { shortEdge } = EXPORT_RESOLUTION_OPTIONS.find(({ id }) => id === resolution) ?? DEFAULT_RESOLUTION
  const unit = shortEdge / Math.min(across, down)
  return { width: evenDim(across * unit), height: evenDim(down * unit) }
}
