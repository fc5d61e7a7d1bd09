/*
 * Turns a stored keyword style, which may be partial or missing, into a complete paint: defaults
 * first, then fallback colours, a bounded font size and the resolved shadow.
 */
import { clamp, finiteOr } from '../../../common/numbers'
import type { KeywordStyle } from '../../../common/records/mix-project'
import type { KeywordPaint } from '../../../common/records/variant'
import { resolveTextShadow } from '../../../common/text/effects'
import { keywordStrokeWidthPx } from '../../../common/text/measures'
import { withKeywordStyleDefaults } from '../document/subtitle-settings'

const LARGEST_KEYWORD = 400

export function resolveKeywordStyle(keywordStyle?: Partial<KeywordStyle> | null): KeywordPaint {
  const style = withKeywordStyleDefaults(keywordStyle)
  // A size of 1000 becomes 400, a negative one 0. Without a stroke the width is 0, though a stroke
  // colour is still given.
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
