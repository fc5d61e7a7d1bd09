export const VOICE_PREVIEW_SPEED_MIN = 0.25
export const VOICE_PREVIEW_SPEED_NORMAL = 1
export const VOICE_PREVIEW_SPEED_MAX = 3

const MIDDLE = 50
const SLOWER = VOICE_PREVIEW_SPEED_NORMAL - VOICE_PREVIEW_SPEED_MIN
const FASTER = VOICE_PREVIEW_SPEED_MAX - VOICE_PREVIEW_SPEED_NORMAL

/** The slider runs from 0 to 100 and has the usual speed in its middle, although there is more room above it. */
export const sliderValueToSpeed = (value: number): number =>
  value <= MIDDLE
    ? VOICE_PREVIEW_SPEED_MIN + (value / MIDDLE) * SLOWER
    : VOICE_PREVIEW_SPEED_NORMAL + ((value - MIDDLE) / MIDDLE) * FASTER

export const speedToSliderValue = (speed: number): number =>
  speed <= VOICE_PREVIEW_SPEED_NORMAL
    ? ((speed - VOICE_PREVIEW_SPEED_MIN) / SLOWER) * MIDDLE
    : MIDDLE + ((speed - VOICE_PREVIEW_SPEED_NORMAL) / FASTER) * MIDDLE
