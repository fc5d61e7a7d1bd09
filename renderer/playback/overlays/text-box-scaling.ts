// How a text and its box change when one of its handles is pulled. Sizes in percent of the design frame.
import { clamp, finiteOr } from '../../../common/numbers'
import { resolveTextBackgroundExtend } from '../../../common/text/effects'
import { DESIGN_HEIGHT, DESIGN_WIDTH, TEXT_BOX_PADDING_X, TEXT_BOX_PADDING_Y } from '../../../common/text/measures'
import { resolveTextStyle, TEXT_RANGES } from '../../../common/text/style'
import { textBoxSize } from '../../model/text/text-box'
import type { AnyTextStyle } from '../../model/text/text-css'

const TEXT_SCALE_MAX = TEXT_RANGES.scale[1]
/** A text is never made smaller than this by hand. */
const LEAST_TEXT_SIZE = 14
const LEAST_BOX_PERCENT = 2

export interface TextBoxSize {
  width: number
  height: number
  /** Of the text, 100 being its own. */
  scale: number
}

const clampScale = (style: AnyTextStyle, scale: number): number =>
  clamp(scale, Math.max(1, (LEAST_TEXT_SIZE / resolveTextStyle(style).fontSize) * 100), TEXT_SCALE_MAX)
const unscaled = { boxScaleX: undefined, boxScaleY: undefined }

/** Of the text in a box of this width. */
function heightAt(text: string, style: AnyTextStyle, width: number, scale: number): number {
  const boxed = { ...style, ...unscaled, boxAuto: false, boxWidth: width, boxHeight: 0, scale }
  return textBoxSize(text, boxed).height
}

/** Lines break anew; a box that is too narrow for a letter makes the text smaller. */
export function resizeTextBoxWidth(text: string, style: AnyTextStyle, start: TextBoxSize, wanted: number): TextBoxSize {
  const { scale } = start
  const padding = 2 * TEXT_BOX_PADDING_X
  const width = Math.max(LEAST_BOX_PERCENT, finiteOr(wanted, start.width))
  const glyph = Math.max(1, (resolveTextStyle(style).fontSize * scale) / 100)
  const inner = Math.max(1, (width * DESIGN_WIDTH) / 100 - padding)
  if (inner >= glyph) return { width, height: Math.max(LEAST_BOX_PERCENT, heightAt(text, style, width, scale)), scale }
  const smaller = clampScale(style, scale * clamp(inner / glyph, 0.02, 1))
  const least = ((padding + (glyph * smaller) / scale) / DESIGN_WIDTH) * 100
  const narrow = Math.max(width, least)
  return { width: narrow, height: Math.max(LEAST_BOX_PERCENT, heightAt(text, style, narrow, smaller)), scale: smaller }
}

/** Text and box grow together, so that no line breaks anew. */
export function scaleTextBoxUniform(style: AnyTextStyle, start: TextBoxSize, ratio: number): TextBoxSize {
  const scale = clampScale(style, start.scale * Math.max(0.02, finiteOr(ratio, 1)))
  const grown = scale / Math.max(1, start.scale)
  const grow = (percent: number, length: number, padding: number) =>
    (2 * padding + Math.max(1, (percent * length) / 100 - 2 * padding) * grown) / (length / 100)
  return {
    width: Math.max(LEAST_BOX_PERCENT, grow(start.width, DESIGN_WIDTH, TEXT_BOX_PADDING_X)),
    height: Math.max(LEAST_BOX_PERCENT, grow(start.height, DESIGN_HEIGHT, TEXT_BOX_PADDING_Y)),
    scale,
  }
}

const rounded = (factor: number): number => Math.round(factor * 10000) / 10000

/** As a style stores a box: as factors of the size that the text takes by itself. */
export function boxFactors(text: string, style: AnyTextStyle, box: TextBoxSize) {
  const extend = resolveTextBackgroundExtend(style)
  const width = Math.max(0.1, box.width / extend.x)
  const natural = textBoxSize(text, { ...style, ...unscaled, boxAuto: true, scale: box.scale }).width / extend.x
  const height = heightAt(text, style, width, box.scale) / extend.y
  return {
    boxScaleX: rounded(width / Math.max(0.1, natural)),
    boxScaleY: rounded(Math.max(0.1, box.height / extend.y) / Math.max(0.1, height)),
    fontSize: resolveTextStyle(style).fontSize,
    scale: box.scale,
  }
}

export const textScalePercent = (style: AnyTextStyle): number => Math.min(resolveTextStyle(style).scale, TEXT_SCALE_MAX)
