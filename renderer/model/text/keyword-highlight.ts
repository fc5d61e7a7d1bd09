import type { CSSProperties } from 'react'
import type { VariantTextClip } from '../../../common/records/variant'
import { textPaints } from '../../../common/text/paint'
import { BOLD_FONT_WEIGHT, DEFAULT_TEXT_STYLE, textLengths } from '../../../common/text/style'
import { findFont } from '../../ui/theme/font-catalog'

/** How the keywords of one text change its layout. Lengths in pixels of the design frame. */
export interface KeywordLayoutOptions {
  /** Grapheme indexes. */
  keywords: number[]
  fontSize: number
  /** CSS font family. */
  fontFamily?: string
  bold: boolean
  italic: boolean
  lineSpacing: number
}

/** Nothing for a text without keywords, and while keywords are not highlighted. */
export function keywordHighlightStyle(
  clip: Pick<VariantTextClip, 'style' | 'keywords' | 'keywordPaint'>,
): KeywordLayoutOptions | undefined {
  const { keyword } = textPaints(clip)
  if (!keyword) return undefined
  const { fontFamily, fontSize, bold, italic } = keyword
  const { lineSpacing } = textLengths(clip.style)
  return {
    keywords: clip.keywords ?? [],
    fontFamily: findFont(fontFamily).cssFamily,
    fontSize,
    bold,
    italic,
    lineSpacing,
  }
}

/** The font of keywords within their text, for players and the measure alike. */
export const keywordStyleCss = (style: Omit<KeywordLayoutOptions, 'keywords'>): CSSProperties => ({
  ...(style.fontFamily && { fontFamily: style.fontFamily }),
  fontSize: `${style.fontSize}px`,
  fontWeight: style.bold ? BOLD_FONT_WEIGHT : DEFAULT_TEXT_STYLE.fontWeight,
  fontStyle: style.italic ? 'italic' : 'normal',
  lineHeight: `${style.fontSize * 1.2 + style.lineSpacing}px`,
})
