import type { KeywordPaint } from '../../../common/records/variant'
import { findFont } from '../../ui/theme/font-catalog'

/** How the keywords of one text change its layout. */
export interface KeywordLayoutOptions {
  /** Grapheme indexes. */
  keywords: number[]
  /** Pixels; without it keywords have the text's own size. */
  fontSize?: number
  /** CSS font family. */
  fontFamily?: string
  bold: boolean
  italic: boolean
  lineSpacing: number
}

/** CSS font family of highlighted characters; nothing when they keep that of their text. */
export const keywordPaintFamily = ({ fontFamily }: Pick<KeywordPaint, 'fontFamily'>): string | undefined =>
  fontFamily ? findFont(fontFamily).cssFamily : undefined

/** Nothing for a text without keywords, and while keywords are not highlighted. */
export function keywordHighlightStyle(
  keywords: readonly number[] | undefined,
  paint: KeywordPaint | undefined | null,
  scale = 1,
  lineSpacing = 0,
): KeywordLayoutOptions | undefined {
  if (!paint || !keywords?.length) return undefined
  const { fontSize, bold, italic } = paint
  const fontFamily = keywordPaintFamily(paint)
  return {
    keywords: [...keywords],
    ...(fontSize > 0 && { fontSize: fontSize * Math.max(0, scale) }),
    ...(fontFamily && { fontFamily }),
    bold,
    italic,
    lineSpacing: Math.max(0, lineSpacing),
  }
}
