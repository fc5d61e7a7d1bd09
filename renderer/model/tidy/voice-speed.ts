// The speed at which the read-aloud panel speaks, one for the whole page.
import { clamp, finiteOr } from '../../../common/numbers'

export const DEFAULT_VOICE_SPEED = 1
export const MIN_VOICE_SPEED = 0.5
export const MAX_VOICE_SPEED = 2
export const VOICE_SPEED_STEP = 0.05

let voiceSpeed = DEFAULT_VOICE_SPEED

export const clampVoiceSpeed = (value: unknown): number =>
  clamp(Math.round(finiteOr(value, DEFAULT_VOICE_SPEED) * 100) / 100, MIN_VOICE_SPEED, MAX_VOICE_SPEED)

export const getVoiceSpeed = (): number => voiceSpeed

export function setVoiceSpeed(value: number): number {
  voiceSpeed = clampVoiceSpeed(value)
  return voiceSpeed
}

export const resetVoiceSpeed = (): number => setVoiceSpeed(DEFAULT_VOICE_SPEED)

/** Of one voice, where each has a speed of its own. */
export const voiceSpeedFromMap = (
  speeds: Readonly<Record<string, number>> | null | undefined,
  voice: string | number,
): number => clampVoiceSpeed(speeds?.[voice])
