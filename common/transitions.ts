// Transitions between storyboard slots, and the frame grid that films are cut on.
import { clamp, finiteOr, toFiniteNumber } from './numbers'
import type { ClipTransition, TransitionType } from './records/mix-project'

export interface TransitionPreset {
  type: TransitionType
  label: string
  /**
   * Tied to the type, so a key for an unlisted transition does not compile.
   */
  labelKey: `transition.type.${TransitionType}`
  /** FFmpeg's name for it. */
  ffmpeg: string
}

const preset = (type: TransitionType, label: string): TransitionPreset => ({
  type,
  label,
  labelKey: `transition.type.${type}`,
  ffmpeg: type,
})

export const TRANSITION_PRESETS: readonly TransitionPreset[] = [
  preset('fade', '淡入淡出'),
  preset('fadeblack', '黑场过渡'),
  preset('dissolve', '叠化'),
  preset('wipeleft', '向左擦除'),
  preset('slideleft', '向左推移'),
  preset('slideup', '向上推移'),
  preset('circleopen', '圆形展开'),
  preset('pixelize', '像素化'),
]
/**
 * Keyed by plain string, so that unchecked input can be looked up without a cast.
 */
export const PRESET_BY_TYPE: ReadonlyMap<string, TransitionPreset> = new Map(
  TRANSITION_PRESETS.map((entry) => [entry.type, entry]),
)

/**
 * All lie between the shortest and longest duration, so normalizing leaves them as they are.
 */
export const TRANSITION_DURATION_PRESETS = [0.3, 0.5, 0.8, 1] as const
export const DEFAULT_TRANSITION_SECONDS = 0.5
const SHORTEST_TRANSITION_SECONDS = 0.1
const LONGEST_TRANSITION_SECONDS = 2

/** Stored or foreign data as a valid transition, or nothing. */
export function normalizeTransition(value: unknown): ClipTransition | undefined {
  if (typeof value !== 'object' || value === null) return undefined
  const { type, durationSeconds } = value as Record<string, unknown>
  const known = typeof type === 'string' ? PRESET_BY_TYPE.get(type) : undefined
  if (!known) return undefined
  // The default stands in before clamping and only where no number was read: a stored 0 is kept
  // here and then raised to 0.1.
  const seconds = toFiniteNumber(durationSeconds) ?? DEFAULT_TRANSITION_SECONDS
  // A new object, so other stored fields are dropped.
  return { type: known.type, durationSeconds: clamp(seconds, SHORTEST_TRANSITION_SECONDS, LONGEST_TRANSITION_SECONDS) }
}

/**
 * Unknown and missing types fall back to a plain fade.
 */
export const transitionFfmpegName = (type: string | undefined): string =>
  PRESET_BY_TYPE.get(type ?? '')?.ffmpeg ?? 'fade'

/**
 * Zero, negative and non-finite rates count as 30, which keeps the division finite.
 */
export const frameSecondsOf = (fps: number): number => 1 / (Number.isFinite(fps) && fps > 0 ? fps : 30)

/** "ceil" forgives float noise, so that a time on a frame boundary stays there. */
export function snapSecondsToFrame(seconds: number, fps: number, mode: 'round' | 'ceil' = 'round'): number {
  const frame = frameSecondsOf(fps)
  const frames = Math.max(0, finiteOr(seconds, 0)) / frame
  // 9.000000000000002 frames would round up to 10 without the small subtraction. The outer maximum
  // turns the negative zero that "ceil" gives at time 0 into a plain 0.
  return Math.max(0, mode === 'ceil' ? Math.ceil(frames - 0.000001) : Math.round(frames)) * frame
}
