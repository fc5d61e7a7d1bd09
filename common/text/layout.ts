// Where a text breaks, how large its box is and how its pieces look: the one answer that players and films draw.
import type { VariantTextClip } from '../records/variant'
import { resolveTextBox } from './box'
import { resolveTextBackgroundBands, type TextBackgroundBand, type TextBox } from './effects'
import { layoutEasyMixSubtitle, resolveTrustedSubtitleLines, wrapSubtitleTextForExport } from './estimate'
import { keywordCharacterIndexes, type SubtitleRun, sliceSubtitleKeywordLines } from './keywords'
import { DESIGN_WIDTH, type GlyphWidth, glyphAdvance, longestSubtitleLineWidth, splitTextLines } from './measures'
import { type TextPaints, textPaints } from './paint'
import { type FullTextStyle, resolveTextStyle, textLengths } from './style'

/** Lengths in pixels of the design frame. */
export interface TextLayout extends TextPaints {
  style: FullTextStyle
  letterSpacing: number
  lineSpacing: number
  box: TextBox
  /** The pieces of every line; an empty line has none. */
  lines: SubtitleRun[][]
  bands: TextBackgroundBand[]
}

/** Position in the text, line breaks left out; only keywords that are larger than their text need more room. */
function glyphWidthOf({ text, keywords = [] }: VariantTextClip, { paint, keyword }: TextPaints, letterSpacing: number) {
  const larger = keyword && keyword.fontSize > paint.fontSize ? keyword.fontSize : undefined
  const highlighted = larger ? keywordCharacterIndexes(text, keywords) : new Set<number>()
  const glyphWidth: GlyphWidth = (character, index) =>
    glyphAdvance(character, (highlighted.has(index) && larger) || paint.fontSize, letterSpacing)
  return glyphWidth
}

/** Pages measure texts; those that come without a measure get the room that their letters are likely to take. */
function placeLines(clip: VariantTextClip, paints: TextPaints): { box: TextBox; lines: string[] } {
  const { text, style } = clip
  const lengths = textLengths(style)
  const isMeasured = clip.box?.widthPercent > 0
  if (!isMeasured && style.easyMixSubtitle) {
    const easy = layoutEasyMixSubtitle({ text, ...lengths, strokeWidthPx: paints.paint.strokeWidth })
    const box = { widthPercent: easy.boxWidthPercent, heightPercent: easy.boxHeightPercent }
    return { box, lines: splitTextLines(easy.text) }
  }
  const box = isMeasured ? clip.box : resolveTextBox(text, style)
  const wrap = () => {
    const { fontSize, letterSpacing } = lengths
    const glyphWidth = glyphWidthOf(clip, paints, letterSpacing)
    return wrapSubtitleTextForExport(text, fontSize, box.widthPercent, DESIGN_WIDTH, letterSpacing, { glyphWidth })
  }
  return { box, lines: resolveTrustedSubtitleLines(clip.lines, isMeasured, text) ?? splitTextLines(wrap()) }
}

function runsOf({ text, keywords, keywordPaint }: VariantTextClip, lines: string[]): SubtitleRun[][] {
  const highlighted = keywords && keywordPaint ? sliceSubtitleKeywordLines(text, keywords, lines) : []
  if (highlighted.length === lines.length) return highlighted
  return lines.map((line) => (line ? [{ text: line, keyword: false }] : []))
}

export function layoutTextClip(clip: VariantTextClip): TextLayout {
  const { fontSize, letterSpacing, lineSpacing } = textLengths(clip.style)
  const paints = textPaints(clip)
  const { box, lines } = placeLines(clip, paints)
  const widthOf = (line: string) =>
    Math.max(0, longestSubtitleLineWidth(line, fontSize, letterSpacing) - Math.max(0, letterSpacing))
  const bands = resolveTextBackgroundBands(clip.style, box, {
    widthsPx: clip.lineWidths?.length === lines.length ? clip.lineWidths : lines.map(widthOf),
    lineAdvancePx: fontSize * 1.2 + lineSpacing,
  })
  return {
    ...paints,
    style: resolveTextStyle(clip.style),
    letterSpacing,
    lineSpacing,
    box,
    lines: runsOf(clip, lines),
    bands: bands ?? [],
  }
}
