// What a text looks like apart from its place: lengths in pixels of the design frame.
import { finiteOr } from '../numbers'
import type { TextStyle } from '../records/mix-project'
import type { KeywordPaint, TextShadowLayer, VariantTextClip } from '../records/variant'
import { resolveTextShadowLayer } from './effects'
import { renderedStrokeWidthPx } from './measures'
import { BOLD_FONT_WEIGHT, DEFAULT_TEXT_STYLE, resolveTextStyle, textLengths } from './style'

export interface Underline {
  color: string
  /** Its thickness and place follow the font size of the text that it belongs to. */
  fontSize: number
}

export interface Paint {
  fontFamily: string
  bold: boolean
  italic: boolean
  fontSize: number
  color: string
  strokeWidth: number
  strokeColor: string
  underline?: Underline
  shadow: TextShadowLayer | null
}

export interface TextPaints {
  paint: Paint
  /** Of the highlighted characters, if there are any. */
  keyword?: Paint
}

function textPaint(style: Partial<TextStyle>): Paint {
  const { fontFamily, fontWeight, fontStyle, textDecoration, color, stroke, strokeColor, ...full } =
    resolveTextStyle(style)
  const { fontSize } = textLengths(style)
  const strokeWidth = stroke ? renderedStrokeWidthPx(full.strokeWidth) : 0
  return {
    fontFamily,
    bold: fontWeight >= BOLD_FONT_WEIGHT,
    italic: fontStyle === 'italic',
    fontSize,
    color,
    strokeWidth,
    strokeColor,
    underline: textDecoration === 'underline' ? { color, fontSize } : undefined,
    shadow: resolveTextShadowLayer(full, { strokeEnabled: strokeWidth > 0 }),
  }
}

/** Keywords keep what their highlight does not say: the font, the shadow, the underline of the whole text. */
function keywordPaint(highlight: KeywordPaint, text: Paint, ratio: number): Paint {
  const color = highlight.color || text.color
  const fontSize = highlight.fontSize > 0 ? highlight.fontSize * ratio : text.fontSize
  return {
    fontFamily: highlight.fontFamily || text.fontFamily,
    bold: highlight.bold,
    italic: highlight.italic,
    fontSize,
    color,
    strokeWidth: Math.max(0, finiteOr(highlight.strokeWidthPx, 0)),
    strokeColor: highlight.strokeColor || DEFAULT_TEXT_STYLE.strokeColor,
    underline: highlight.underline ? { color, fontSize } : text.underline,
    shadow: highlight.shadow ?? text.shadow,
  }
}

export function textPaints(clip: Pick<VariantTextClip, 'style' | 'keywords' | 'keywordPaint'>): TextPaints {
  const paint = textPaint(clip.style)
  if (!clip.keywords?.length || !clip.keywordPaint) return { paint }
  return { paint, keyword: keywordPaint(clip.keywordPaint, paint, resolveTextStyle(clip.style).scale / 100) }
}
