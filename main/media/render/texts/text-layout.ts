// Where a text breaks and how large its box is, in pixels of the design frame, as the pages lay it out.

import { keywordCharacterIndexes, type SubtitleRun, sliceSubtitleKeywordLines } from '../../../../common/keyword-runs'
import {
  baseFontSize,
  hasKeywords,
  keywordPaint,
  type Paint,
  textPaint,
  textRatio,
} from '../../../../common/letter-paint'
import { clamp, finiteOr } from '../../../../common/numbers'
import type { VariantTextClip } from '../../../../common/records/variant'
import {
  estimateSingleLineBoxHeightPercent,
  estimateSubtitleBoxHeightPercent,
  estimateSubtitleBoxWidthPercent,
  layoutEasyMixSubtitle,
  resolveTrustedSubtitleLines,
  wrapSubtitleTextForExport,
} from '../../../../common/text-layout'
import { DESIGN_WIDTH, type GlyphWidth, glyphAdvance, splitTextLines } from '../../../../common/text-metrics'
import { resolveTextBackgroundExtend, type TextBox } from '../../../../common/text-paint'

export interface TextLayout {
  paint: Paint
  /** Of the highlighted characters, if there are any. */
  keyword?: Paint
  letterSpacing: number
  lineSpacing: number
  box: TextBox
  /** The pieces of every line; an empty line has none. */
  lines: SubtitleRun[][]
  /** Without the spacing behind the last letter. */
  lineWidths: number[]
}

const DEFAULT_BOX_WIDTH = 92

/**
 * Gives the wrapping a width for each character by its index in the whole text. Keywords count at
 * their own size only if that is larger than the text's; otherwise the set stays empty and all
 * characters are measured at the text's size.
 */
function glyphWidth(
  clip: VariantTextClip,
  paint: Paint,
  keyword: Paint | undefined,
  letterSpacing: number,
): GlyphWidth {
  const larger = keyword && keyword.fontSize > paint.fontSize
  const highlighted = larger ? keywordCharacterIndexes(clip.text, clip.keywords ?? []) : new Set<number>()
  return (character, index) =>
    glyphAdvance(character, highlighted.has(index) ? (keyword as Paint).fontSize : paint.fontSize, letterSpacing)
}

/** Of texts that come without a measured box. */
function estimateBox(clip: VariantTextClip, text: string, fontSize: number, spacing: Spacing, width: number): TextBox {
  const { style } = clip
  const extend = resolveTextBackgroundExtend(style)
  const wrapped = estimateSubtitleBoxHeightPercent(text, fontSize, width, spacing.line, spacing.letter)
  const auto = style.boxAuto !== false
  const least = auto ? estimateSingleLineBoxHeightPercent(text, fontSize, spacing.line) : 8
  // A fixed height counts only when `boxAuto` is false, and a height of 0 or none falls back to
  // the estimate.
  const height = (!auto && style.boxHeight) || Math.max(least, wrapped)
  // The height is capped again after the extension: 90 with a factor of 1.2 makes 108 and ends at
  // 100. The width has no such cap here.
  return { widthPercent: width * extend.x, heightPercent: Math.min(100, Math.min(100, height) * extend.y) }
}

interface Spacing {
  letter: number
  line: number
}

export function layoutText(clip: VariantTextClip): TextLayout {
  const { style, text } = clip
  const ratio = textRatio(style)
  // Limits apply before the ratio: a letter spacing of 60 at a ratio of 1.5 becomes 50, then 75.
  // Negative letter spacing is kept, negative line spacing becomes 0.
  const spacing: Spacing = {
    letter: clamp(finiteOr(style.letterSpacing, 3), -20, 50) * ratio,
    line: Math.max(0, finiteOr(style.lineSpacing, 4)) * ratio,
  }
  const plain = textPaint(style, baseFontSize(style))
  const easy = style.easyMixSubtitle
    ? layoutEasyMixSubtitle({
        text,
        fontSize: plain.fontSize,
        letterSpacing: spacing.letter,
        lineSpacing: spacing.line,
        strokeWidthPx: plain.strokeWidth,
      })
    : undefined
  // The easy mix layout may choose another font size, so this has to precede the keyword paint and
  // all measuring below, which build on the final size.
  const paint = { ...plain, fontSize: easy?.fontSize ?? plain.fontSize }
  const keyword = hasKeywords(clip) ? keywordPaint(clip.keywordPaint, paint, ratio) : undefined

  const estimated = () =>
    style.boxAuto === false
      ? clamp(finiteOr(style.boxWidth, DEFAULT_BOX_WIDTH), 1, 120)
      : estimateSubtitleBoxWidthPercent(text, paint.fontSize, DESIGN_WIDTH, spacing.letter)
  // A box without a positive width counts as not measured, and then its height is ignored too.
  const measured = clip.box?.widthPercent > 0 ? clip.box : undefined
  const width = measured?.widthPercent ?? easy?.boxWidthPercent ?? estimated()
  const wrap = () =>
    wrapSubtitleTextForExport(text, paint.fontSize, width, DESIGN_WIDTH, spacing.letter, {
      glyphWidth: glyphWidth(clip, paint, keyword, spacing.letter),
    })
  // Lines that came with the clip are preferred if they are accepted. The easy mix layout's own
  // breaks fit only its own width, so a measured box causes the text to be wrapped anew.
  const lines =
    resolveTrustedSubtitleLines(clip.lines, Boolean(measured), text) ??
    splitTextLines(measured || !easy ? wrap() : easy.text)
  // Follows the same preference as the width above. The estimate needs the finished lines, because
  // its height depends on how many there are.
  const box =
    measured ??
    (easy && { widthPercent: easy.boxWidthPercent, heightPercent: easy.boxHeightPercent }) ??
    estimateBox(clip, lines.join('\n'), paint.fontSize, spacing, width)

  return {
    paint,
    keyword,
    letterSpacing: spacing.letter,
    lineSpacing: spacing.line,
    box,
    lines: runsOf(clip, lines),
    lineWidths: widthsOf(clip, lines, paint.fontSize, spacing.letter),
  }
}

function runsOf(clip: VariantTextClip, lines: string[]): SubtitleRun[][] {
  const highlighted = hasKeywords(clip) ? sliceSubtitleKeywordLines(clip.text, clip.keywords, lines) : []
  // Without keywords, or if the slices do not match the lines in number, the lines are returned as
  // plain runs, so text is kept even where highlighting is lost.
  if (highlighted.length === lines.length) return highlighted
  return lines.map((text) => (text ? [{ text, keyword: false }] : []))
}

function widthsOf({ lineWidths }: VariantTextClip, lines: string[], fontSize: number, letterSpacing: number): number[] {
  // Given widths are used only if there is one for each line; otherwise all are estimated, with
  // keywords counted at the text's size.
  if (lineWidths?.length === lines.length) return lineWidths
  return lines.map((line) => {
    const advances = [...line].map((character) => glyphAdvance(character, fontSize, letterSpacing))
    // Three advances of 33 with a spacing of 3 give 99 - 3 = 96. Negative spacing is not taken
    // back, and an empty line ends at 0 instead of below it.
    return Math.max(0, advances.reduce((sum, advance) => sum + advance, 0) - Math.max(0, letterSpacing))
  })
}
