import { clamp, finiteOr } from '../../../common/numbers'
import type { TtsMediaMeta } from '../../../common/records/mix-project'

export const DEFAULT_DUB_SPEED = 1.3
export const MIN_CLIP_SPEED = 0.5
export const MAX_CLIP_SPEED = 2

export const clampVolume = (volume: number): number => clamp(Math.round(finiteOr(volume, 100)), 0, 100)

export const clampClipSpeed = (speed: number): number =>
  clamp(Math.round(finiteOr(speed, 1) * 100) / 100, MIN_CLIP_SPEED, MAX_CLIP_SPEED)

export const clampDubSpeed = (speed?: number | null): number => clampClipSpeed(finiteOr(speed, DEFAULT_DUB_SPEED))

/** What a synthesised voice clip remembers of its making. */
export function ttsMetaOf(mediaMeta?: string | null): TtsMediaMeta | undefined {
  if (!mediaMeta) return undefined
  try {
    const tts = JSON.parse(mediaMeta)?.tts
    return tts && typeof tts === 'object' ? tts : undefined
  } catch {
    return undefined
  }
}
