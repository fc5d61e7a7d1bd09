import type { MixClip } from '../../../common/records/mix-project'
import { speedOf } from '../../model/document/lookup'
import { ticksToPixels, ticksToSeconds } from '../../model/document/time'

export const WAVEFORM_BAR_WIDTH = 2
export const WAVEFORM_BAR_STEP = 3
export const WAVEFORM_MAX_BARS = 4000
export const WAVEFORM_MIN_HEIGHT = 0.38

export function waveformHash(value: number): number {
  const wave = Math.sin(value * 127.1 + 311.7) * 43758.5453
  return wave - Math.floor(wave)
}

export interface WaveformDrawing {
  /** Width of the whole source; the clip shows its own part of it. */
  width: number
  /** How far the drawing is shifted to the left. */
  offset: number
  /** Bars as one path, 100 units high. */
  path: string
}

/** Bars that stay with the source's time, so that a clip keeps its pattern when it is trimmed or moved. */
export function waveformDrawing(
  clip: Pick<MixClip, 'speed' | 'sourceStart' | 'sourceTotalDuration'>,
  clipWidth: number,
  pixelsPerSecond: number,
): WaveformDrawing {
  const scale = pixelsPerSecond / speedOf(clip)
  const offset = ticksToPixels(clip.sourceStart, scale)
  const sourceSeconds = Math.max(0.001, ticksToSeconds(clip.sourceTotalDuration))
  const first = Math.floor(offset / WAVEFORM_BAR_STEP)
  const last = Math.ceil((offset + clipWidth) / WAVEFORM_BAR_STEP)
  const every = Math.max(1, Math.ceil((last - first) / WAVEFORM_MAX_BARS))
  const barWidth = WAVEFORM_BAR_WIDTH * every
  let path = ''
  for (let bar = first; bar < last; bar += every) {
    const x = bar * WAVEFORM_BAR_STEP
    const loudness = waveformHash(Math.round((20 * (x + 1)) / scale))
    const height = 100 * (WAVEFORM_MIN_HEIGHT + (1 - WAVEFORM_MIN_HEIGHT) * loudness)
    path += `M${x} ${((100 - height) / 2).toFixed(1)}h${barWidth}v${height.toFixed(1)}h-${barWidth}z`
  }
  return { width: Math.max(1, sourceSeconds * scale, offset + clipWidth), offset, path }
}
