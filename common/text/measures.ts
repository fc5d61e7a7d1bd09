// How wide text is, estimated from a table of glyph widths: FFmpeg can't measure, and pages must come to the same result.
import { clamp, finiteOr } from '../numbers'
import { resolveTextStyle } from './style'

/** The portrait frame in whose pixels text and sticker geometry is given. */
export const DESIGN_WIDTH = 540
export const DESIGN_HEIGHT = 960
export { DESIGN_HEIGHT as TEXT_METRIC_VIEWPORT_HEIGHT, DESIGN_WIDTH as TEXT_METRIC_VIEWPORT_WIDTH }

export const TEXT_BOX_PADDING_X = 12
export const TEXT_BOX_PADDING_Y = 6
export const TEXT_BOX_WIDTH_SLACK = 4

const ASCII_GLYPH_WIDTHS = [
  298, 349, 521, 640, 617, 931, 911, 308, 390, 390, 487, 761, 286, 437, 286, 473, 617, 617, 617, 617, 617, 617, 617,
  617, 617, 617, 286, 286, 761, 761, 761, 474, 1030, 752, 684, 673, 792, 572, 558, 765, 821, 335, 470, 693, 547, 1028,
  848, 818, 657, 818, 698, 602, 625, 776, 715, 1076, 700, 648, 650, 390, 464, 390, 761, 448, 333, 578, 666, 517, 665,
  582, 405, 665, 646, 296, 302, 596, 296, 982, 648, 657, 666, 665, 424, 494, 414, 648, 577, 852, 585, 574, 514, 390,
  341, 390, 761,
]
/** Advance widths of the characters 32 to 126 in units of the font size. */
export const ASCII_GLYPH_RATIO: readonly number[] = ASCII_GLYPH_WIDTHS.map((thousandths) => thousandths / 1000)
export const EMOJI_GLYPH_RATIO = 1.5
const EMOJI = /^[\u{1F000}-\u{1FAFF}\u{2600}-\u{27BF}\u{2B00}-\u{2BFF}]/u

export function glyphAdvanceRatio(character: string): number {
  const ascii = ASCII_GLYPH_RATIO[(character.codePointAt(0) ?? 0) - 32]
  return ascii ?? (EMOJI.test(character) ? EMOJI_GLYPH_RATIO : 1)
}

export const glyphAdvance = (character: string, fontSize: number, letterSpacing: number): number =>
  glyphAdvanceRatio(character) * fontSize + Math.max(0, letterSpacing)
export { glyphAdvance as subtitleGlyphWidth }

/** Width of one character; `index` counts the characters of the whole text, line breaks left out. */
export type GlyphWidth = (character: string, index: number) => number

export const plainGlyphWidth =
  (fontSize: number, letterSpacing: number): GlyphWidth =>
  (character) =>
    glyphAdvance(character, fontSize, letterSpacing)

export const splitTextLines = (text: string): string[] => text.split(/\r?\n/)

export function longestSubtitleLineWidth(
  text: string,
  fontSize: number,
  letterSpacing: number,
  glyphWidth: GlyphWidth = plainGlyphWidth(fontSize, letterSpacing),
): number {
  let longest = 0
  let index = 0
  for (const line of splitTextLines(text)) {
    let width = 0
    for (const character of line) width += glyphWidth(character, index++)
    longest = Math.max(longest, width)
  }
  return longest
}

/** Room for text inside a box; may be negative for tiny boxes. */
export const subtitleContentWidth = (frameWidth: number, boxWidthPercent: number): number =>
  (frameWidth * Math.max(1, boxWidthPercent)) / 100 - (2 * TEXT_BOX_PADDING_X * frameWidth) / DESIGN_WIDTH

export const TEXT_STROKE_RENDER_SCALE = 1.56
export const STROKE_SLIDER_MAX = 100
export const STROKE_SLIDER_FACTOR = 20
/** Bold is drawn as further copies of the text, this many design pixels to each side. */
export const SIMULATED_BOLD_OFFSET_PX = 0.4

const strokeWidthOf = (value: unknown): number => resolveTextStyle({ strokeWidth: value as number }).strokeWidth

/** Width of the drawn outline in design pixels. */
export const renderedStrokeWidthPx = (value: unknown): number => strokeWidthOf(value) * TEXT_STROKE_RENDER_SCALE

export const strokeWidthToSlider = (value: unknown): number => Math.round(strokeWidthOf(value) * STROKE_SLIDER_FACTOR)

export const sliderToStrokeWidth = (slider: number): number =>
  Math.round((clamp(slider, 0, STROKE_SLIDER_MAX) / STROKE_SLIDER_FACTOR) * 100) / 100

export const keywordStrokeWidthPx = (value: unknown): number => clamp(finiteOr(value, 0), 0, 100) / 50
