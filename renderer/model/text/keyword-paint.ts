import type { CSSProperties } from 'react'
import { clamp, finiteOr } from '../../../common/numbers'
import type { KeywordStyle } from '../../../common/records/mix-project'
import type { KeywordPaint } from '../../../common/records/variant'
import { keywordStrokeWidthPx } from '../../../common/text-metrics'
import { resolveTextShadow } from '../../../common/text-paint'
import { withKeywordStyleDefaults } from '../document/subtitle-settings'

const LARGEST_KEYWORD = 400

export function resolveKeywordStyle(keywordStyle?: Partial<KeywordStyle> | null): KeywordPaint {
  const style = withKeywordStyleDefaults(keywordStyle)
  return {
    color: style.color || '#ffd400',
    bold: style.bold,
    italic: style.italic,
    underline: style.underline,
    ...(style.fontFamily && { fontFamily: style.fontFamily }),
    strokeWidthPx: style.stroke ? keywordStrokeWidthPx(style.strokeWidth) : 0,
    strokeColor: style.strokeColor || '#000000',
    fontSize: clamp(finiteOr(style.fontSize, 0), 0, LARGEST_KEYWORD),
    shadow: resolveTextShadow(style),
  }
}

/** How a player draws the highlighted characters of a text; `fontFamily` is a CSS family. */
export function keywordStyleCss(paint: KeywordPaint, fontFamily?: string, lineSpacing?: number): CSSProperties {
  const { shadow } = paint
  const hasOwnLine = paint.fontSize > 0 && lineSpacing !== undefined
  return {
    color: paint.color,
    fontWeight: paint.bold ? 600 : 400,
    fontStyle: paint.italic ? 'italic' : 'normal',
    textDecoration: paint.underline ? 'underline' : 'none',
    ...(fontFamily && { fontFamily }),
    ...(paint.fontSize > 0 && { fontSize: `${paint.fontSize}px` }),
    lineHeight: hasOwnLine ? `calc(1.2em + ${lineSpacing}px)` : 'inherit',
    ...(shadow && {
      textShadow: `${shadow.offsetX}px ${shadow.offsetY}px ${shadow.blurRadius}px ${shadow.cssColor}`,
    }),
    ...(paint.strokeWidthPx > 0 && {
      WebkitTextStroke: `${paint.strokeWidthPx}px ${paint.strokeColor}`,
      paintOrder: 'stroke fill',
    }),
  }
}
