// Where a subtitle breaks and how large its box is, in the design frame of the editor or the output frame of a film.
import { clamp } from './numbers'
import {
  DESIGN_HEIGHT,
  DESIGN_WIDTH,
  type GlyphWidth,
  glyphAdvance,
  longestSubtitleLineWidth,
  plainGlyphWidth,
  splitTextLines,
  subtitleContentWidth,
  TEXT_BOX_PADDING_X,
  TEXT_BOX_PADDING_Y,
  TEXT_BOX_WIDTH_SLACK,
} from './text-metrics'

/**
 * Box widths in this module are percent of the frame width, not pixels.
 */
export const MAX_AUTO_SUBTITLE_BOX_WIDTH = 88
export const EASY_MIX_MAX_SUBTITLE_BOX_WIDTH = 80
const NARROWEST_BOX = 12
/**
 * Percentage points per retry. With ten retries a box of 80 percent can shrink to 40, so the floor
 * of 12 is reached just from narrower starts.
 */
const NARROWING_STEP = 4
const NARROWING_ATTEMPTS = 10
const OVERFLOW_TOLERANCE_PX = 0.5

/**
 * The line width is already in pixels of the given frame, but padding, slack and stroke are in
 * design pixels and are scaled first: in a frame twice as wide as the design they count double.
 * The stroke adds to both sides, and a negative one counts as none.
 */
function boxWidthFor(lineWidth: number, frameWidth: number, strokeWidthPx: number, widest: number): number {
  const extras = 2 * TEXT_BOX_PADDING_X + TEXT_BOX_WIDTH_SLACK + 2 * Math.max(0, strokeWidthPx)
  const width = lineWidth + (extras * frameWidth) / DESIGN_WIDTH
  return clamp((width / Math.max(1, frameWidth)) * 100, NARROWEST_BOX, widest)
}

export const estimateSubtitleBoxWidthPercent = (
  text: string,
  fontSize: number,
  frameWidth: number,
  letterSpacing: number,
): number =>
  boxWidthFor(longestSubtitleLineWidth(text, fontSize, letterSpacing), frameWidth, 0, MAX_AUTO_SUBTITLE_BOX_WIDTH)

export const estimateEasyMixBoxWidthPercent = (
  text: string,
  fontSize: number,
  frameWidth: number,
  letterSpacing: number,
  strokeWidthPx = 0,
): number =>
  boxWidthFor(
    longestSubtitleLineWidth(text, fontSize, letterSpacing),
    frameWidth,
    strokeWidthPx,
    EASY_MIX_MAX_SUBTITLE_BOX_WIDTH,
  )

/**
 * Every line, the last one too, takes 1.2 font sizes plus the spacing: two lines at size 20 with
 * spacing 4 give 2 x (24 + 4) = 56, and the padding comes on top.
 */
const linesHeight = (count: number, fontSize: number, lineSpacing: number): number =>
  count * (fontSize * 1.2 + lineSpacing) + 2 * TEXT_BOX_PADDING_Y

/** Height of a text that is already wrapped. */
export const estimateWrappedBoxHeightPercent = (
  text: string,
  fontSize: number,
  lineSpacing: number,
  frameHeight: number,
): number =>
  clamp((linesHeight(splitTextLines(text).length, fontSize, lineSpacing) / Math.max(1, frameHeight)) * 100, 8, 42)

/**
 * The line count still comes from the text, so one with line breaks gets a taller box. Negative
 * spacing counts as zero.
 */
export const estimateSingleLineBoxHeightPercent = (text: string, fontSize: number, lineSpacing: number): number =>
  estimateWrappedBoxHeightPercent(text, fontSize, Math.max(0, lineSpacing), DESIGN_HEIGHT)

/** Size of the box that a text gets when nothing can be measured, in percent of the design frame. */
export const estimateTextBoxSize = (
  text: string,
  fontSize: number,
  lineSpacing: number,
  letterSpacing: number,
): { width: number; height: number } => ({
  width: estimateSubtitleBoxWidthPercent(text, fontSize, DESIGN_WIDTH, letterSpacing),
  height: estimateSingleLineBoxHeightPercent(text, fontSize, lineSpacing),
})

/** Height of a text as it would wrap in a box of the given width; grows without limit. */
export function estimateTextBoxHeightPercent(
  text: string,
  fontSize: number,
  boxWidthPercent: number,
  lineSpacing: number,
  letterSpacing: number,
  frameWidth = DESIGN_WIDTH,
  frameHeight = DESIGN_HEIGHT,
): number {
  // At least 20 pixels, so that a very narrow box does not yield an absurd number of lines.
  const room = Math.max(20, (frameWidth * boxWidthPercent) / 100 - 2 * TEXT_BOX_PADDING_X)
  let lines = 0
  for (const line of splitTextLines(text)) {
    lines++
    let width = 0
    for (const character of line) {
      const advance = glyphAdvance(character, fontSize, letterSpacing)
      // The check for `width > 0` keeps a character wider than the room from opening a second
      // line. With room 100 and advances of 40, two characters fit and the third starts a new line
      // at width 40.
      const overflows = width > 0 && width + advance > room
      if (overflows) lines++
      width = overflows ? advance : width + advance
    }
  }
  return Math.max(8, (linesHeight(lines, fontSize, Math.max(0, lineSpacing)) / Math.max(1, frameHeight)) * 100)
}
export { estimateTextBoxHeightPercent as estimateSubtitleBoxHeightPercent }

export interface SubtitleWrapOptions {
  /** Replaces the plain advance, for texts whose keywords are drawn larger. */
  glyphWidth?: GlyphWidth
}

/** Breaks fall between any two characters; one that is wider than the box stands alone. */
export function wrapSubtitleText(
  text: string,
  fontSize: number,
  boxWidthPercent: number,
  frameWidth: number,
  letterSpacing: number,
  { glyphWidth = plainGlyphWidth(fontSize, letterSpacing) }: SubtitleWrapOptions = {},
): string {
  // Never below one pixel, even when padding uses up the whole box.
  const room = Math.max(1, subtitleContentWidth(frameWidth, boxWidthPercent))
  const lines: string[] = []
  // Runs on across paragraphs and does not count line breaks. A custom `glyphWidth` must number
  // characters the same way, or its widths land on the wrong ones.
  let index = 0
  // The pair `\r\n` stands first in the pattern; otherwise it would count as two breaks and add a
  // blank line.
  for (const paragraph of text.split(/\r\n|\r|\n/)) {
    let line = ''
    let width = 0
    // Iterates over code points, so a surrogate pair is not torn apart.
    for (const character of paragraph) {
      const advance = glyphWidth(character, index++)
      // An empty line accepts any character, however wide, so no blank line is pushed ahead of an
      // oversized one.
      if (line && width + advance > room) {
        lines.push(line)
        line = ''
        width = 0
      }
      line += character
      width += advance
    }
    // Runs for empty paragraphs too, which keeps blank lines in the result.
    lines.push(line)
  }
  return lines.join('\n')
}

interface WrappedText {
  text: string
  boxWidthPercent: number
}

/**
 * Wraps at the widest box and, while a line still measures too wide, tries again with a narrower
 * one. After the last retry the result is returned even if it overflows.
 */
function wrapNarrowing(
  text: string,
  fontSize: number,
  widestBox: number,
  frameWidth: number,
  letterSpacing: number,
  options?: SubtitleWrapOptions,
): WrappedText {
  // Starts from the original text each time, so breaks from a wider attempt do not remain in a
  // narrower one.
  const wrapAt = (boxWidthPercent: number): WrappedText => ({
    text: wrapSubtitleText(text, fontSize, boxWidthPercent, frameWidth, letterSpacing, options),
    boxWidthPercent,
  })
  const overflows = (wrapped: WrappedText) =>
    longestSubtitleLineWidth(wrapped.text, fontSize, letterSpacing, options?.glyphWidth) >
    subtitleContentWidth(frameWidth, wrapped.boxWidthPercent) + OVERFLOW_TOLERANCE_PX

  let wrapped = wrapAt(widestBox)
  for (let attempt = 0; attempt < NARROWING_ATTEMPTS && overflows(wrapped); attempt++)
    wrapped = wrapAt(Math.max(NARROWEST_BOX, wrapped.boxWidthPercent - NARROWING_STEP))
  return wrapped
}

/**
 * Returns just the text; the box width that the narrowing settled on is dropped.
 */
export const wrapSubtitleTextForExport = (
  text: string,
  fontSize: number,
  boxWidthPercent: number,
  frameWidth: number,
  letterSpacing: number,
  options?: SubtitleWrapOptions,
): string => wrapNarrowing(text, fontSize, Math.max(1, boxWidthPercent), frameWidth, letterSpacing, options).text

export function wrapEasyMixSubtitleText(
  text: string,
  fontSize: number,
  frameWidth: number,
  letterSpacing: number,
  { strokeWidthPx = 0 }: { strokeWidthPx?: number } = {},
): WrappedText {
  const room = Math.max(1, subtitleContentWidth(frameWidth, EASY_MIX_MAX_SUBTITLE_BOX_WIDTH))
  // A text that fits keeps its own breaks and gets a box shrunk to its longest line; one that does
  // not starts from the widest box and is wrapped.
  if (longestSubtitleLineWidth(text, fontSize, letterSpacing) > room + OVERFLOW_TOLERANCE_PX)
    return wrapNarrowing(text, fontSize, EASY_MIX_MAX_SUBTITLE_BOX_WIDTH, frameWidth, letterSpacing)
  const boxWidthPercent = estimateEasyMixBoxWidthPercent(text, fontSize, frameWidth, letterSpacing, strokeWidthPx)
  return { text, boxWidthPercent }
}

export interface EasyMixSubtitle {
  text: string
  fontSize: number
  letterSpacing: number
  lineSpacing?: number
  strokeWidthPx?: number
  viewportWidth?: number
  viewportHeight?: number
}

export interface EasyMixSubtitleLayout {
  /** Wrapped; lines are joined by line feeds. */
  text: string
  fontSize: number
  boxWidthPercent: number
  boxHeightPercent: number
}

/**
 * Wrapping must come before the height, which is counted from the wrapped lines.
 */
export function layoutEasyMixSubtitle({
  text,
  letterSpacing,
  lineSpacing = 4,
  strokeWidthPx,
  viewportWidth = DESIGN_WIDTH,
  viewportHeight = DESIGN_HEIGHT,
  ...input
}: EasyMixSubtitle): EasyMixSubtitleLayout {
  // The raised size is used for all measuring and is returned, so draw with it and not with the
  // input: a text of size 10 is laid out at 12.
  const fontSize = Math.max(12, input.fontSize)
  const wrapped = wrapEasyMixSubtitleText(text, fontSize, viewportWidth, letterSpacing, { strokeWidthPx })
  const boxHeightPercent = estimateWrappedBoxHeightPercent(
    wrapped.text,
    fontSize,
    Math.max(0, lineSpacing),
    viewportHeight,
  )
  return { ...wrapped, fontSize, boxHeightPercent }
}

/**
 * Wrapping may move or drop blanks, so texts are compared without them.
 */
const withoutBlanks = (text: string): string => text.replace(/\s+/g, '')

/** The line breaks that a page measured, if they can be relied on; more than four lines of single characters come from a box measured too narrow. */
export function resolveTrustedSubtitleLines(
  lines: readonly string[] | undefined,
  hasMeasuredBox = false,
  text?: string,
): string[] | undefined {
  if (!lines?.length || !hasMeasuredBox) return undefined
  // Four lines of one character still pass, five do not. Spreading counts code points, so a
  // character made of a surrogate pair is one.
  if (lines.length > 4 && lines.every((line) => [...line].length <= 1)) return undefined
  // Rejects lines measured for an earlier wording: "ab" and "cd" match "ab cd" but not "ab ce".
  // Without `text` this check is skipped.
  if (text !== undefined && withoutBlanks(lines.join('')) !== withoutBlanks(text)) return undefined
  return [...lines]
}
