// Background plates and shadows of a text style, in pixels of the design frame.
import { clamp } from '../numbers'
import type { TextStyle } from '../records/mix-project'
import type { TextShadowLayer } from '../records/variant'
import { DESIGN_HEIGHT, DESIGN_WIDTH, TEXT_BOX_PADDING_X, TEXT_BOX_PADDING_Y } from './measures'
import { type FullTextStyle, resolveTextStyle } from './style'

const BLACK = '#000000'

/** Blur radius in design pixels for each unit of the control. */
export const TEXT_SHADOW_BLUR_PER_CONTROL = 0.2

export interface TextBox {
  widthPercent: number
  heightPercent: number
}

/** Measures of the wrapped lines in design pixels. */
export interface TextLineMeasure {
  widthsPx: readonly number[]
  lineAdvancePx: number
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

/** Factors by which a background widens and heightens its text box. */
export function resolveTextBackgroundExtend(style: Partial<TextStyle>): { x: number; y: number } {
  const { background, backgroundWidth, backgroundHeight } = resolveTextStyle(style)
  return background ? { x: 1 + backgroundWidth, y: 1 + backgroundHeight } : { x: 1, y: 1 }
}

const boxPixels = (box: TextBox) => ({
  width: Math.max(1, (Math.max(0.1, box.widthPercent) / 100) * DESIGN_WIDTH),
  height: Math.max(1, (Math.max(0.1, box.heightPercent) / 100) * DESIGN_HEIGHT),
})

const fillOf = ({ backgroundColor, backgroundOpacity }: FullTextStyle) => ({
  color: backgroundColor,
  opacity: backgroundOpacity,
})

/** One plate behind the whole text box. */
export function resolveTextBackground(style: Partial<TextStyle>, box: TextBox): TextBackgroundPlate | null {
  const full = resolveTextStyle(style)
  if (!full.background) return null
  const { width, height } = boxPixels(box)
  const radius = Math.min(full.backgroundRadius, width / 2, height / 2)
  return { left: 0, top: 0, width: 1, height: 1, radius, ...fillOf(full) }
}

/** One plate, or a band for each line. Bands touch each other and only the outer corners are round. */
export function resolveTextBackgroundBands(
  style: Partial<TextStyle>,
  box: TextBox,
  lines?: TextLineMeasure,
): TextBackgroundBand[] | null {
  const plate = resolveTextBackground(style, box)
  if (!plate) return null
  const full = resolveTextStyle(style)
  const bands = full.backgroundMode !== 'contain' && lines ? lineBands(full, box, lines) : []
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

function lineBands(style: FullTextStyle, box: TextBox, lines: TextLineMeasure): TextBackgroundBand[] {
  // An empty line keeps a band without width, so that the ones below it stay in place.
  const widths = lines.widthsPx.filter((width) => Number.isFinite(width) && width >= 0)
  if (!(lines.lineAdvancePx > 0) || !widths.some((width) => width > 0)) return []

  const { width: boxWidth, height: boxHeight } = boxPixels(box)
  const extend = resolveTextBackgroundExtend(style)
  const height = Math.max(1, Math.min(boxHeight / widths.length, lines.lineAdvancePx * extend.y))
  const letters = lines.lineAdvancePx * widths.length
  const top = aboutLetters(height * widths.length, letters, boxHeight, TEXT_BOX_PADDING_Y, style.verticalAlign)
  return widths.map((lineWidth, line) => {
    const width = clamp(lineWidth * extend.x, 0, boxWidth)
    const radius = Math.min(style.backgroundRadius, width / 2, height / 2)
    return {
      left: aboutLetters(width, lineWidth, boxWidth, TEXT_BOX_PADDING_X, style.textAlign) / boxWidth,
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
  const digits = /^#([\da-f]{3}|[\da-f]{6})$/i.exec((color ?? BLACK).trim())?.[1]
  if (!digits) return BLACK
  return digits.length === 6 ? `#${digits}` : `#${digits.replace(/./g, '$&$&')}`
}

export function textShadowCssColor(color: string | undefined, opacity: number): string {
  const hex = textShadowHexColor(color)
  const parts = [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16))
  return `rgba(${parts.join(', ')}, ${opacity.toFixed(2)})`
}

export function resolveTextShadow(style: Partial<TextStyle>): TextShadowLayer | null {
  const { shadow, shadowColor, shadowOpacity, shadowDistance, shadowAngle, shadowBlur } = resolveTextStyle(style)
  if (!shadow) return null
  const angle = (shadowAngle * Math.PI) / 180
  return {
    color: shadowColor,
    opacity: shadowOpacity,
    cssColor: textShadowCssColor(shadowColor, shadowOpacity),
    offsetX: shadowDistance * Math.cos(angle),
    offsetY: -shadowDistance * Math.sin(angle),
    blurRadius: shadowBlur * TEXT_SHADOW_BLUR_PER_CONTROL,
  }
}

/** Keeps text legible that has neither a shadow of its own nor a stroke. */
const LEGACY_TEXT_SHADOW: TextShadowLayer = {
  color: BLACK,
  opacity: 0.85,
  cssColor: textShadowCssColor(BLACK, 0.85),
  offsetX: 0,
  offsetY: 1,
  blurRadius: 3,
}

export const resolveTextShadowLayer = (
  style: Partial<TextStyle>,
  { strokeEnabled }: { strokeEnabled: boolean },
): TextShadowLayer | null => resolveTextShadow(style) ?? (strokeEnabled ? null : { ...LEGACY_TEXT_SHADOW })

/** Standard deviation of the Gaussian blur that looks like a CSS shadow of this radius. */
export const textShadowBlurSigma = (blurRadius: number): number => Math.max(0, blurRadius) / 2

/** `boldShadow` makes the letters thicker. */
export function textShadowCss(layer: TextShadowLayer | null, boldShadow?: string): string | undefined {
  if (!layer) return boldShadow
  const lengths = [layer.offsetX, layer.offsetY, layer.blurRadius].map((length) => `${length.toFixed(2)}px`)
  const shadow = [layer.cssColor, ...lengths].join(' ')
  return boldShadow ? `${shadow}, ${boldShadow}` : shadow
}
