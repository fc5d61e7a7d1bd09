// Where a subtitle breaks and how large its box is, in the design frame of the editor or the output frame of a film.
import { clamp } from '../numbers'
import {
  DESIGN_HEIGHT,
  DESIGN_WIDTH,
  type GlyphWidth,
  longestSubtitleLineWidth,
  plainGlyphWidth,
  splitTextLines,
  subtitleContentWidth,
  TEXT_BOX_PADDING_X,
  TEXT_BOX_PADDING_Y,
  TEXT_BOX_WIDTH_SLACK,
} from './measures'
import { DEFAULT_TEXT_STYLE, TEXT_RANGES } from './style'

export const MAX_AUTO_SUBTITLE_BOX_WIDTH = 88
export const EASY_MIX_MAX_SUBTITLE_BOX_WIDTH = 80
export const NARROWEST_BOX = 12
const NARROWING_STEP = 4
const NARROWING_ATTEMPTS = 10
const OVERFLOW_TOLERANCE_PX = 0.5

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
  const room = Math.max(20, (frameWidth * boxWidthPercent) / 100 - 2 * TEXT_BOX_PADDING_X)
  const { lines } = wrap(text, room, plainGlyphWidth(fontSize, letterSpacing))
  return Math.max(8, (linesHeight(lines.length, fontSize, Math.max(0, lineSpacing)) / Math.max(1, frameHeight)) * 100)
}
export { estimateTextBoxHeightPercent as estimateSubtitleBoxHeightPercent }

export interface SubtitleWrapOptions {
  /** Replaces the plain advance, for texts whose keywords are drawn larger. */
  glyphWidth?: GlyphWidth
}

/** Never stands at the start of a line. */
const CLOSING = String.raw`[，。！？、；：）」』》〉】〕］｝”’…％,.!?;:)\]}%]`
const LATIN = String.raw`[\p{Script=Latin}\p{Nd}]`
const WORD = String.raw`${LATIN}(?:${LATIN}|\p{M}|['’.,:-](?=${LATIN}))*`
/** What shares a line: the largest pieces first, then those into which one falls that is wider than its line. */
const PIECES = [`(?:${WORD}|.)`, '.']
  .map((start) => String.raw`${start}(?:\s*${CLOSING})*`)
  .concat('.')
  .map((piece) => new RegExp(piece, 'gsu'))

interface Piece {
  text: string
  width: number
}

function piecesOf(text: string, start: number, room: number, glyphWidth: GlyphWidth, size = 0): Piece[] {
  const pattern = PIECES[size]
  if (!pattern) return [{ text, width: glyphWidth(text, start) }]
  let index = start
  return Array.from(text.matchAll(pattern)).flatMap(([piece]) => {
    const first = index
    let width = 0
    for (const character of piece) width += glyphWidth(character, index++)
    return width > room ? piecesOf(piece, first, room, glyphWidth, size + 1) : [{ text: piece, width }]
  })
}

/** Blanks at a break are dropped. */
function wrap(text: string, room: number, glyphWidth: GlyphWidth): { lines: string[]; widest: number } {
  const lines: string[] = []
  let widest = 0
  let index = 0
  for (const paragraph of text.split(/\r\n|\r|\n/)) {
    let line = ''
    let width = 0
    let isBroken = false
    for (const piece of piecesOf(paragraph, index, room, glyphWidth)) {
      if (line && width + piece.width > room) {
        lines.push(line.trimEnd())
        line = ''
        width = 0
        isBroken = true
      }
      line += isBroken && !line ? piece.text.trimStart() : piece.text
      width += piece.width
      widest = Math.max(widest, width)
    }
    lines.push(line)
    index += [...paragraph].length
  }
  return { lines, widest }
}

/** Closing punctuation stays with what it closes, and words of Latin script stay whole, as far as a line has room for them. */
export function wrapSubtitleText(
  text: string,
  fontSize: number,
  boxWidthPercent: number,
  frameWidth: number,
  letterSpacing: number,
  { glyphWidth = plainGlyphWidth(fontSize, letterSpacing) }: SubtitleWrapOptions = {},
): string {
  const room = Math.max(1, subtitleContentWidth(frameWidth, boxWidthPercent))
  return wrap(text, room, glyphWidth).lines.join('\n')
}

interface WrappedText {
  text: string
  boxWidthPercent: number
}

/** A letter that is wider than the box makes it narrower, so that the lines around it stay about as wide. */
function wrapNarrowing(text: string, widestBox: number, frameWidth: number, glyphWidth: GlyphWidth): WrappedText {
  let boxWidthPercent = widestBox
  for (let attempt = 0; ; attempt++) {
    const room = subtitleContentWidth(frameWidth, boxWidthPercent)
    const { lines, widest } = wrap(text, Math.max(1, room), glyphWidth)
    if (attempt === NARROWING_ATTEMPTS || widest <= room + OVERFLOW_TOLERANCE_PX)
      return { text: lines.join('\n'), boxWidthPercent }
    boxWidthPercent = Math.max(NARROWEST_BOX, boxWidthPercent - NARROWING_STEP)
  }
}

export const wrapSubtitleTextForExport = (
  text: string,
  fontSize: number,
  boxWidthPercent: number,
  frameWidth: number,
  letterSpacing: number,
  { glyphWidth = plainGlyphWidth(fontSize, letterSpacing) }: SubtitleWrapOptions = {},
): string => wrapNarrowing(text, Math.max(1, boxWidthPercent), frameWidth, glyphWidth).text

export function wrapEasyMixSubtitleText(
  text: string,
  fontSize: number,
  frameWidth: number,
  letterSpacing: number,
  { strokeWidthPx = 0 }: { strokeWidthPx?: number } = {},
): WrappedText {
  const room = Math.max(1, subtitleContentWidth(frameWidth, EASY_MIX_MAX_SUBTITLE_BOX_WIDTH))
  const glyphWidth = plainGlyphWidth(fontSize, letterSpacing)
  if (longestSubtitleLineWidth(text, fontSize, letterSpacing) > room + OVERFLOW_TOLERANCE_PX)
    return wrapNarrowing(text, EASY_MIX_MAX_SUBTITLE_BOX_WIDTH, frameWidth, glyphWidth)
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

export function layoutEasyMixSubtitle({
  text,
  letterSpacing,
  lineSpacing = DEFAULT_TEXT_STYLE.lineSpacing,
  strokeWidthPx,
  viewportWidth = DESIGN_WIDTH,
  viewportHeight = DESIGN_HEIGHT,
  ...input
}: EasyMixSubtitle): EasyMixSubtitleLayout {
  const fontSize = Math.max(TEXT_RANGES.fontSize[0], input.fontSize)
  const wrapped = wrapEasyMixSubtitleText(text, fontSize, viewportWidth, letterSpacing, { strokeWidthPx })
  const boxHeightPercent = estimateWrappedBoxHeightPercent(
    wrapped.text,
    fontSize,
    Math.max(0, lineSpacing),
    viewportHeight,
  )
  return { ...wrapped, fontSize, boxHeightPercent }
}

const withoutBlanks = (text: string): string => text.replace(/\s+/g, '')

/** The line breaks that a page measured, if they belong to the text. */
export function resolveTrustedSubtitleLines(
  lines: readonly string[] | undefined,
  hasMeasuredBox = false,
  text?: string,
): string[] | undefined {
  if (!lines?.length || !hasMeasuredBox) return undefined
  if (text !== undefined && withoutBlanks(lines.join('')) !== withoutBlanks(text)) return undefined
  return [...lines]
}
