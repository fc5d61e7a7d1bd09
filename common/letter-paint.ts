// What a text looks like apart from its place: lengths in pixels of the design frame.
import { finiteOr } from './numbers'
import type { TextStyle } from './records/mix-project'
import type { KeywordPaint, TextShadowLayer, VariantTextClip } from './records/variant'
import { renderedStrokeWidthPx } from './text-metrics'
import { resolveTextShadowLayer } from './text-paint'

export interface Underline {
  color: string
  /** Its thickness and place follow the font size of the text that it belongs to. */
  fontSize: number
}

export interface Paint {
  fontFamily?: string
  bold: boolean
  italic: boolean
  fontSize: number
  color: string
  strokeWidth: number
  strokeColor: string
  underline?: Underline
  shadow: TextShadowLayer | null
}

const DEFAULT_FONT_SIZE = 32
const SMALLEST_FONT_SIZE = 12
const BOLD_WEIGHT = 600
const WHITE = '#ffffff'
const BLACK = '#000000'

/** The factor by which a style's sizes grow; 0 counts as not set. */
export const textRatio = (style: Partial<TextStyle>): number => Math.max(0, (style.scale || 100) / 100)
export const baseFontSize = (style: Partial<TextStyle>): number =>
  Math.max(SMALLEST_FONT_SIZE, style.fontSize || DEFAULT_FONT_SIZE) * textRatio(style)

export function textPaint(style: Partial<TextStyle>, fontSize: number): Paint {
  const strokeWidth = style.stroke === false ? 0 : renderedStrokeWidthPx(style.strokeWidth)
  const color = style.color ?? WHITE
  return {
    fontFamily: style.fontFamily,
    bold: finiteOr(style.fontWeight, 400) >= BOLD_WEIGHT,
    italic: style.fontStyle === 'italic',
    fontSize,
    color,
    strokeWidth,
    strokeColor: style.strokeColor ?? BLACK,
    underline: style.textDecoration === 'underline' ? { color, fontSize } : undefined,
    shadow: resolveTextShadowLayer(style, { strokeEnabled: strokeWidth > 0 }),
  }
}

/** Keywords keep what their highlight does not say: the font, the shadow, the underline of the whole text. */
export function keywordPaint(paint: KeywordPaint, text: Paint, ratio: number): Paint {
  const color = paint.color || text.color
  const fontSize = paint.fontSize > 0 ? Math.max(SMALLEST_FONT_SIZE, paint.fontSize) * ratio : text.fontSize
  return {
    fontFamily: paint.fontFamily || text.fontFamily,
    bold: paint.bold,
    italic: paint.italic,
    fontSize,
    color,
    strokeWidth: Math.max(0, finiteOr(paint.strokeWidthPx, 0)),
    strokeColor: paint.strokeColor || BLACK,
    underline: text.underline ?? (paint.underline ? { color, fontSize } : undefined),
    shadow: paint.shadow ?? text.shadow,
  }
}

export const hasKeywords = (
  clip: VariantTextClip,
): clip is VariantTextClip & { keywords: number[]; keywordPaint: KeywordPaint } =>
  Boolean(clip.keywords?.length && clip.keywordPaint)
