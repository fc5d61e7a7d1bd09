import type { TextStyle } from '../../../common/records/mix-project'
import type { KeywordPaint, VariantTextClip } from '../../../common/records/variant'
import { resolveTextStyle } from '../../../common/text/style'
import { keywordHighlightStyle } from '../text/keyword-highlight'
import { breakTextLines, measureLineWidths } from '../text/measure'
import { boxWidthPx, textBoxSize } from '../text/text-box'

/** The text with its measures; whoever places it gives it its id and times. */
export function layoutText(
  text: string,
  given: Partial<TextStyle> | undefined,
  keywordPaint: KeywordPaint | undefined,
): VariantTextClip {
  const style = resolveTextStyle(given)
  const keywords = keywordHighlightStyle({ style, keywords: style.keywords, keywordPaint })
  const { width, height } = textBoxSize(text, style, keywords)
  const lines = breakTextLines(text, style, boxWidthPx(width), keywords)
  return {
    id: '',
    text,
    timelineStart: 0,
    timelineDuration: 0,
    style,
    box: { widthPercent: width, heightPercent: height },
    ...(lines && { lines }),
    lineWidths: measureLineWidths(text, style, boxWidthPx(width), keywords),
    ...(keywords && { keywords: keywords.keywords, keywordPaint }),
  }
}
