// Background plates and shadows of a text style, in pixels of the design frame.
import { clamp, finiteOr } from './numbers'
import type { TextStyle } from './records/mix-project'
import type { TextShadowLayer } from './records/variant'
import { DESIGN_HEIGHT, DESIGN_WIDTH, TEXT_BOX_PADDING_X, TEXT_BOX_PADDING_Y } from './text-metrics'

export const DEFAULT_TEXT_BACKGROUND_ENABLED = false
export const DEFAULT_TEXT_BACKGROUND_COLOR = '#000000'
export const DEFAULT_TEXT_BACKGROUND_OPACITY = 1
export const DEFAULT_TEXT_BACKGROUND_RADIUS = 0
export const TEXT_BACKGROUND_RADIUS_MAX = 100
export const DEFAULT_TEXT_BACKGROUND_MODE = 'contain'
export const DEFAULT_TEXT_BACKGROUND_WIDTH = 0
export const DEFAULT_TEXT_BACKGROUND_HEIGHT = 0
export const TEXT_BACKGROUND_SCALE_MIN = 0
export const TEXT_BACKGROUND_SCALE_MAX = 1

export const DEFAULT_TEXT_SHADOW_ENABLED = false
export const DEFAULT_TEXT_SHADOW_COLOR = '#000000'
export const DEFAULT_TEXT_SHADOW_OPACITY = 0.8
export const DEFAULT_TEXT_SHADOW_BLUR = 33
export const DEFAULT_TEXT_SHADOW_DISTANCE = 8
export const DEFAULT_TEXT_SHADOW_ANGLE = -45
export const TEXT_SHADOW_BLUR_MAX = 100
export const TEXT_SHADOW_DISTANCE_MAX = 50
export const TEXT_SHADOW_ANGLE_MAX = 180
/** Blur radius in design pixels for each unit of the control. */
export const TEXT_SHADOW_BLUR_PER_CONTROL = 0.2

type BackgroundStyle = Partial<
  Pick<
    TextStyle,
    | 'background'
    | 'backgroundMode'
    | 'backgroundColor'
    | 'backgroundOpacity'
    | 'backgroundRadius'
    | 'backgroundWidth'
    | 'backgroundHeight'
  >
>
type ShadowStyle = Partial<
  Pick<TextStyle, 'shadow' | 'shadowColor' | 'shadowOpacity' | 'shadowBlur' | 'shadowDistance' | 'shadowAngle'>
>

export interface TextBox {
  widthPercent: number
  heightPercent: number
}

/** Measures of the wrapped lines in design pixels. */
export interface TextLineMeasure {
  widthsPx: readonly number[]
  lineAdvancePx: number
  align?: TextStyle['textAlign']
  verticalAlign?: TextStyle['verticalAlign']
}

/** Position and size are fractions of the text box, radii design pixels. */
interface Plate {
  left: number
  top: number
  width: number
  height: number
  color: string
  opacity: number
}
export interface TextBackgroundPlate extends Plate {
  radius: number
}
export interface TextBackgroundBand extends Plate {
  radiusTop: number
  radiusBottom: number
}

export const clampTextBackgroundScale = (value: unknown, fallback = 0): number =>
  clamp(finiteOr(value, fallback), TEXT_BACKGROUND_SCALE_MIN, TEXT_BACKGROUND_SCALE_MAX)

/** Factors by which a background widens and heightens its text box. */
export function resolveTextBackgroundExtend(style: BackgroundStyle | undefined): { x: number; y: number } {
  if (!style?.background) return { x: 1, y: 1 }
  return {
    x: 1 + clampTextBackgroundScale(style.backgroundWidth, DEFAULT_TEXT_BACKGROUND_WIDTH),
    y: 1 + clampTextBackgroundScale(style.backgroundHeight, DEFAULT_TEXT_BACKGROUND_HEIGHT),
  }
}

const boxPixels = (box: TextBox) => ({
  width: Math.max(1, (Math.max(0.1, box.widthPercent) / 100) * DESIGN_WIDTH),
  height: Math.max(1, (Math.max(0.1, box.heightPercent) / 100) * DESIGN_HEIGHT),
})

const radiusWithin = (style: BackgroundStyle, width: number, height: number): number =>
  Math.min(
    clamp(finiteOr(style.backgroundRadius, DEFAULT_TEXT_BACKGROUND_RADIUS), 0, TEXT_BACKGROUND_RADIUS_MAX),
    width / 2,
    height / 2,
  )

const fillOf = (style: BackgroundStyle) => ({
  color: style.backgroundColor ?? DEFAULT_TEXT_BACKGROUND_COLOR,
  opacity: clamp(finiteOr(style.backgroundOpacity, DEFAULT_TEXT_BACKGROUND_OPACITY), 0, 1),
})

/** One plate behind the whole text box. */
export function resolveTextBackground(style: BackgroundStyle, box: TextBox): TextBackgroundPlate | null {
  if (!style.background) return null
  const { width, height } = boxPixels(box)
  return { left: 0, top: 0, width: 1, height: 1, radius: radiusWithin(style, width, height), ...fillOf(style) }
}

/** One plate, or a band for each line. Bands touch each other and only the outer corners are round. */
export function resolveTextBackgroundBands(
  style: BackgroundStyle,
  box: TextBox,
  lines?: TextLineMeasure,
): TextBackgroundBand[] | null {
  const plate = resolveTextBackground(style, box)
  if (!plate) return null
  const tight = (style.backgroundMode ?? DEFAULT_TEXT_BACKGROUND_MODE) !== 'contain'
  const bands = tight && lines ? lineBands(style, box, lines) : []
  if (bands.length) return bands
  const { radius, ...whole } = plate
  return [{ ...whole, radiusTop: radius, radiusBottom: radius }]
}

const MIDDLE = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 }

/** Where a band begins that lies evenly about letters within their box, as far as that reaches. */
function aboutLetters(band: number, letters: number, box: number, padding: number, align: keyof typeof MIDDLE): number {
  const start = padding + (box - 2 * padding - letters) * MIDDLE[align]
  return clamp(start + (letters - band) / 2, 0, Math.max(0, box - band))
}

function lineBands(style: BackgroundStyle, box: TextBox, lines: TextLineMeasure): TextBackgroundBand[] {
  // An empty line keeps a band without width, so that the ones below it stay in place.
  const widths = lines.widthsPx.filter((width) => Number.isFinite(width) && width >= 0)
  if (!(lines.lineAdvancePx > 0) || !widths.some((width) => width > 0)) return []

  const { width: boxWidth, height: boxHeight } = boxPixels(box)
  const extend = resolveTextBackgroundExtend(style)
  const height = Math.max(1, Math.min(boxHeight / widths.length, lines.lineAdvancePx * extend.y))
  const letters = lines.lineAdvancePx * widths.length
  const verticalAlign = lines.verticalAlign ?? 'middle'
  const top = aboutLetters(height * widths.length, letters, boxHeight, TEXT_BOX_PADDING_Y, verticalAlign)
  return widths.map((lineWidth, line) => {
    const width = clamp(lineWidth * extend.x, 0, boxWidth)
    const radius = radiusWithin(style, width, height)
    return {
      left: aboutLetters(width, lineWidth, boxWidth, TEXT_BOX_PADDING_X, lines.align ?? 'center') / boxWidth,
      top: (top + line * height) / boxHeight,
      width: width / boxWidth,
      height: height / boxHeight,
      radiusTop: line === 0 ? radius : 0,
      radiusBottom: line === widths.length - 1 ? radius : 0,
      ...fillOf(style),
    }
  })
}

/** "#" and six digits whatever was stored, so that a colour can't carry anything else into a style sheet or a filter graph. */
export function textShadowHexColor(color: string | undefined): string {
  const digits = /^#([\da-f]{3}|[\da-f]{6})$/i.exec((color ?? DEFAULT_TEXT_SHADOW_COLOR).trim())?.[1]
  if (!digits) return DEFAULT_TEXT_SHADOW_COLOR
  return digits.length === 6 ? `#${digits}` : `#${digits.replace(/./g, '$&$&')}`
}

export function textShadowCssColor(color: string | undefined, opacity: number): string {
  const hex = textShadowHexColor(color)
  const parts = [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16))
  return `rgba(${parts.join(', ')}, ${opacity.toFixed(2)})`
}

export function resolveTextShadow(style: ShadowStyle): TextShadowLayer | null {
  if (!style.shadow) return null
  const color = style.shadowColor ?? DEFAULT_TEXT_SHADOW_COLOR
  const opacity = clamp(finiteOr(style.shadowOpacity, DEFAULT_TEXT_SHADOW_OPACITY), 0, 1)
  const distance = clamp(finiteOr(style.shadowDistance, DEFAULT_TEXT_SHADOW_DISTANCE), 0, TEXT_SHADOW_DISTANCE_MAX)
  const degrees = finiteOr(style.shadowAngle, DEFAULT_TEXT_SHADOW_ANGLE)
  const angle = (clamp(degrees, -TEXT_SHADOW_ANGLE_MAX, TEXT_SHADOW_ANGLE_MAX) * Math.PI) / 180
  const blur = clamp(finiteOr(style.shadowBlur, DEFAULT_TEXT_SHADOW_BLUR), 0, TEXT_SHADOW_BLUR_MAX)
  return {
    color,
    opacity,
    cssColor: textShadowCssColor(color, opacity),
    offsetX: distance * Math.cos(angle),
    offsetY: -distance * Math.sin(angle),
    blurRadius: blur * TEXT_SHADOW_BLUR_PER_CONTROL,
  }
}

/** Keeps text legible that has neither a shadow of its own nor a stroke. */
const LEGACY_TEXT_SHADOW: TextShadowLayer = {
  color: DEFAULT_TEXT_SHADOW_COLOR,
  opacity: 0.85,
  cssColor: textShadowCssColor(DEFAULT_TEXT_SHADOW_COLOR, 0.85),
  offsetX: 0,
  offsetY: 1,
  blurRadius: 3,
}

export const resolveTextShadowLayer = (
  style: ShadowStyle,
  { strokeEnabled }: { strokeEnabled: boolean },
): TextShadowLayer | null => resolveTextShadow(style) ?? (strokeEnabled ? null : { ...LEGACY_TEXT_SHADOW })

/** Standard deviation of the Gaussian blur that looks like a CSS shadow of this radius. */
export const textShadowBlurSigma = (blurRadius: number): number => Math.max(0, blurRadius) / 2

export function textShadowCss(
  style: ShadowStyle,
  { strokeEnabled, boldShadow }: { strokeEnabled: boolean; boldShadow?: string },
): string | undefined {
  const layer = resolveTextShadowLayer(style, { strokeEnabled })
  if (!layer) return boldShadow || undefined
  const lengths = [layer.offsetX, layer.offsetY, layer.blurRadius].map((length) => `${length.toFixed(2)}px`)
  const shadow = [layer.cssColor, ...lengths].join(' ')
  return boldShadow ? `${shadow}, ${boldShadow}` : shadow
}
