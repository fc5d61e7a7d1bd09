import type { TextStyle } from '../../../common/records/mix-project'
import type { KeywordPaint, VariantTextClip } from '../../../common/records/variant'
import { keywordHighlightStyle } from '../text/keyword-highlight'
import { breakTextLines, measureLineWidths } from '../text/measure'
import { boxWidthPx, textBoxSize } from '../text/text-box'
import { resolveMeasureStyle, textScaleOf } from '../text/text-css'

/** The text with its measures; whoever places it gives it its id and times. */
export function layoutText(text: string, style: TextStyle, paint: KeywordPaint | undefined): VariantTextClip {
  const keywords = keywordHighlightStyle(
    style.keywords,
    paint,
    textScaleOf(style),
    resolveMeasureStyle(style).lineSpacing,
  )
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
    ...(keywords && { keywords: keywords.keywords, keywordPaint: paint }),
  }
}
