// Colour adjustment and placement of video clips: the values, their limits and what they mean for a picture.
import { clamp, toFiniteNumber } from './numbers'
import type { VideoAdjust, VideoTransform } from './records/mix-project'

export const VIDEO_ADJUST_MIN = -50
export const VIDEO_ADJUST_MAX = 50
export const VIDEO_ADJUST_STEP = 1
export const VIDEO_ADJUST_KEYS = [
  'temperature',
  'tint',
  'saturation',
  'brightness',
  'contrast',
  'highlights',
  'light',
  'sharpen',
] as const satisfies readonly (keyof VideoAdjust)[]
export type VideoAdjustKey = (typeof VIDEO_ADJUST_KEYS)[number]

export const DEFAULT_VIDEO_ADJUST: Readonly<VideoAdjust> = {
  temperature: 0,
  tint: 0,
  saturation: 0,
  brightness: 0,
  contrast: 0,
  highlights: 0,
  light: 0,
  sharpen: 0,
}

export const VIDEO_ADJUST_LABEL_KEYS = {
  temperature: 'videoAdjust.temperature',
  tint: 'videoAdjust.tint',
  saturation: 'videoAdjust.saturation',
  brightness: 'videoAdjust.brightness',
  contrast: 'videoAdjust.contrast',
  highlights: 'videoAdjust.highlights',
  light: 'videoAdjust.light',
  sharpen: 'videoAdjust.sharpen',
} as const satisfies Record<VideoAdjustKey, string>

export const VIDEO_ADJUST_GROUPS = [
  { title: '色彩', titleKey: 'videoAdjust.group.color', keys: ['temperature', 'tint', 'saturation'] },
  { title: '明度', titleKey: 'videoAdjust.group.lightness', keys: ['brightness', 'contrast', 'highlights', 'light'] },
  { title: '效果', titleKey: 'videoAdjust.group.effect', keys: ['sharpen'] },
] as const satisfies readonly { title: string; titleKey: string; keys: readonly VideoAdjustKey[] }[]

export const clampVideoAdjustValue = (value: number): number =>
  Number.isFinite(value) ? clamp(Math.round(value), VIDEO_ADJUST_MIN, VIDEO_ADJUST_MAX) || 0 : 0

export function normalizeVideoAdjust(adjust: Partial<VideoAdjust> | null | undefined): VideoAdjust {
  const normal = { ...DEFAULT_VIDEO_ADJUST }
  for (const key of VIDEO_ADJUST_KEYS) {
    const value = adjust?.[key]
    if (typeof value === 'number') normal[key] = clampVideoAdjustValue(value)
  }
  return normal
}

export const isNeutralVideoAdjust = (adjust: Partial<VideoAdjust> | null | undefined): boolean =>
  VIDEO_ADJUST_KEYS.every((key) => !adjust?.[key])

/** How a clip stores an adjustment: a neutral one is left out. */
export function videoAdjustOrNone(adjust: Partial<VideoAdjust> | null | undefined): VideoAdjust | undefined {
  const normal = normalizeVideoAdjust(adjust)
  return isNeutralVideoAdjust(normal) ? undefined : normal
}

/** Factors of brightness, contrast and saturation. */
export function videoAdjustTone(adjust: Partial<VideoAdjust> | null | undefined) {
  const { brightness, light, contrast, saturation } = normalizeVideoAdjust(adjust)
  return {
    gain: 1 + brightness / 200 + light / 400,
    contrast: Math.max(0, 1 + contrast / 100),
    saturation: Math.max(0, 1 + saturation / 100),
  }
}

const HIGHLIGHTS_ALPHA = 0.18

/** The highlights overlay as a straight line on channel values from 0 to 255. */
export function highlightsLinear({ highlights }: Pick<VideoAdjust, 'highlights'>): { scale: number; offset: number } {
  const alpha = (HIGHLIGHTS_ALPHA * Math.abs(highlights)) / VIDEO_ADJUST_MAX
  return { scale: 1 - alpha, offset: highlights > 0 ? 255 * alpha : 0 }
}

export type OverlayBlend = 'soft-light' | 'screen' | 'multiply'

/** A layer of one colour over the picture. */
export interface VideoAdjustOverlay {
  color: string
  /** The same colour as "0xRRGGBB". */
  hex: string
  composite: OverlayBlend
  alpha: number
}

type Rgb = readonly [number, number, number]
const OVERLAYS: readonly {
  key: VideoAdjustKey
  alpha: number
  above: [Rgb, OverlayBlend]
  below: [Rgb, OverlayBlend]
}[] = [
  {
    key: 'temperature',
    alpha: 0.28,
    above: [[255, 180, 90], 'soft-light'],
    below: [[90, 150, 255], 'soft-light'],
  },
  { key: 'tint', alpha: 0.24, above: [[255, 90, 200], 'soft-light'], below: [[90, 255, 140], 'soft-light'] },
  {
    key: 'highlights',
    alpha: HIGHLIGHTS_ALPHA,
    above: [[255, 255, 255], 'screen'],
    below: [[0, 0, 0], 'multiply'],
  },
]

export function videoAdjustOverlays(adjust: Partial<VideoAdjust> | null | undefined): VideoAdjustOverlay[] {
  const normal = normalizeVideoAdjust(adjust)
  return OVERLAYS.filter(({ key }) => normal[key] !== 0).map(({ key, alpha, above, below }) => {
    const [rgb, composite] = normal[key] > 0 ? above : below
    const strength = (alpha * Math.abs(normal[key])) / VIDEO_ADJUST_MAX
    return {
      color: `rgb(${rgb.join(', ')})`,
      hex: `0x${rgb.map((part) => part.toString(16).padStart(2, '0').toUpperCase()).join('')}`,
      composite,
      alpha: Math.round(strength * 10000) / 10000,
    }
  })
}

/** The adjustment as the web view draws it: a CSS filter with colour layers on top. */
export function videoAdjustPreviewCss(adjust: Partial<VideoAdjust> | null | undefined): {
  filter: string
  overlays: VideoAdjustOverlay[]
} {
  const { gain, contrast, saturation } = videoAdjustTone(adjust)
  const factors = { brightness: gain, contrast, saturate: saturation }
  const filter = Object.entries(factors)
    .filter(([, factor]) => Math.abs(factor - 1) > 0.001)
    .map(([name, factor]) => `${name}(${factor.toFixed(3)})`)
    .join(' ')
  return { filter, overlays: videoAdjustOverlays(adjust) }
}

export const normalizeBlendMode = (value: string): OverlayBlend | 'normal' =>
  value === 'soft-light' || value === 'screen' || value === 'multiply' ? value : 'normal'

export const VIDEO_TRANSFORM_DEFAULT: Readonly<VideoTransform> = { scale: 100, x: 0, y: 0, opacity: 100, rotation: 0 }
export const VIDEO_TRANSFORM_SCALE_MIN = 10
export const VIDEO_TRANSFORM_SCALE_MAX = 400
export const VIDEO_TRANSFORM_POSITION_LIMIT = 50
export const VIDEO_TRANSFORM_ROTATION_LIMIT = 180
/** Picture-in-picture clips that nobody placed fill two thirds of the width. */
export const COMPOSITE_VIDEO_DEFAULT_SCALE = 200 / 3

/** Into the range above -180 up to 180. */
export function normalizeRotationDegrees(degrees: number): number {
  if (!Number.isFinite(degrees)) return 0
  const turned = ((degrees % 360) + 360) % 360
  return turned > 180 ? turned - 360 : turned
}

const within = (limit: number) => (value: number) => clamp(value, -limit, limit)
const TRANSFORM_RULES: Record<keyof VideoTransform, (value: number) => number> = {
  scale: (value) => clamp(value, VIDEO_TRANSFORM_SCALE_MIN, VIDEO_TRANSFORM_SCALE_MAX),
  x: within(VIDEO_TRANSFORM_POSITION_LIMIT),
  y: within(VIDEO_TRANSFORM_POSITION_LIMIT),
  opacity: (value) => clamp(value, 0, 100),
  rotation: normalizeRotationDegrees,
}

function normalizeField(field: keyof VideoTransform, value: unknown): number {
  const number = toFiniteNumber(value)
  return number === undefined ? VIDEO_TRANSFORM_DEFAULT[field] : TRANSFORM_RULES[field](number)
}

/** What an editor stores for one field: a whole number within its limits. */
export const clampTransformField = (field: keyof VideoTransform, value: number): number =>
  normalizeField(field, Math.round(value)) || 0

export const normalizeVideoTransform = (transform: Partial<VideoTransform> | null | undefined): VideoTransform => ({
  scale: normalizeField('scale', transform?.scale),
  x: normalizeField('x', transform?.x),
  y: normalizeField('y', transform?.y),
  opacity: normalizeField('opacity', transform?.opacity),
  rotation: normalizeField('rotation', transform?.rotation),
})

export const normalizeCompositeVideoTransform = (
  transform: Partial<VideoTransform> | null | undefined,
): VideoTransform =>
  transform ? normalizeVideoTransform(transform) : { ...VIDEO_TRANSFORM_DEFAULT, scale: COMPOSITE_VIDEO_DEFAULT_SCALE }

export const isDefaultVideoTransform = (transform: Partial<VideoTransform> | null | undefined): boolean =>
  !transform ||
  (Object.keys(VIDEO_TRANSFORM_DEFAULT) as (keyof VideoTransform)[]).every(
    (field) => transform[field] === VIDEO_TRANSFORM_DEFAULT[field],
  )

/** How a clip stores a transform: the default is left out. */
export function videoTransformOrNone(
  transform: Partial<VideoTransform> | null | undefined,
): VideoTransform | undefined {
  const normal = normalizeVideoTransform(transform)
  return isDefaultVideoTransform(normal) ? undefined : normal
}
