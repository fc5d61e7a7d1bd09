// How a text is set: the players draw texts with these rules, and the measure lays them out with the same.
import type { CSSProperties } from 'react'
import type { TextStyle } from '../../../common/records/mix-project'
import { resolveTextStyle, type TextLengths, textLengths } from '../../../common/text/style'
import { findFont } from '../../ui/theme/font-catalog'

/**
 * The language decides which font stands in for a missing one, and where lines break. Films draw the same letters
 * whatever language the window speaks.
 */
export const FILM_LANGUAGE = 'zh-CN'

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

export interface MeasureStyle extends TextLengths {
  fontFamily: string
  fontWeight: number
  fontStyle: 'italic' | 'normal'
}

/** Stored styles may lack any field. */
export type AnyTextStyle = Partial<TextStyle>

export function resolveMeasureStyle(style: AnyTextStyle): MeasureStyle {
  const { fontFamily, fontWeight, fontStyle } = resolveTextStyle(style)
  return { ...textLengths(style), fontFamily: findFont(fontFamily).cssFamily, fontWeight, fontStyle }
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
