// How a text is set: the players draw texts with these rules, and the measure lays them out with the same.
import type { CSSProperties } from 'react'
import { clamp, finiteOr } from '../../../common/numbers'
import type { TextStyle } from '../../../common/records/mix-project'
import { findFont } from '../../ui/theme/font-catalog'

export const TEXT_WRAP_STYLE = {
  whiteSpace: 'pre-wrap',
  overflowWrap: 'anywhere',
  wordBreak: 'normal',
  lineBreak: 'auto',
  // Browsers squeeze Chinese punctuation at the ends of lines, films don't.
  textSpacingTrim: 'space-all',
  // Nor do films take over how the application sets its own English texts.
  fontVariantEastAsian: 'normal',
} as const satisfies CSSProperties

/** Lengths in pixels of the design frame, the text's scale included. */
export interface MeasureStyle {
  fontFamily: string
  fontSize: number
  fontWeight: number
  fontStyle: 'italic' | 'normal'
  lineSpacing: number
  letterSpacing: number
}

/** Stored styles may lack any field. */
export type AnyTextStyle = Partial<TextStyle>

export const textScaleOf = (style: AnyTextStyle): number => Math.max(0, finiteOr(style.scale, 100) / 100)

export function resolveMeasureStyle(style: AnyTextStyle): MeasureStyle {
  const scale = textScaleOf(style)
  return {
    fontFamily: findFont(style.fontFamily ?? '').cssFamily,
    fontSize: Math.max(12, style.fontSize || 32) * scale,
    fontWeight: style.fontWeight ?? 400,
    fontStyle: style.fontStyle ?? 'normal',
    lineSpacing: Math.max(0, finiteOr(style.lineSpacing, 4)) * scale,
    letterSpacing: clamp(finiteOr(style.letterSpacing, 3), -20, 50) * scale,
  }
}

/** Font and spacing of a text; colours, stroke and shadow take no room. */
export const textCss = (style: MeasureStyle): CSSProperties => ({
  fontFamily: style.fontFamily,
  fontSize: `${style.fontSize}px`,
  fontWeight: style.fontWeight,
  fontStyle: style.fontStyle,
  // Where a font has no bold letters, films draw the same letters thicker, and no wider.
  fontSynthesisWeight: 'none',
  lineHeight: `${style.fontSize * 1.2 + style.lineSpacing}px`,
  letterSpacing: `${style.letterSpacing}px`,
})
