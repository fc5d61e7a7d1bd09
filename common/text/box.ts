// How large the box of a text is, its background included.
import { clamp, finiteOr } from '../numbers'
import type { TextStyle } from '../records/mix-project'
import { resolveTextBackgroundExtend, type TextBox } from './effects'
import {
  estimateTextBoxHeightPercent,
  estimateTextBoxSize,
  MAX_AUTO_SUBTITLE_BOX_WIDTH,
  NARROWEST_BOX,
} from './estimate'
import { DESIGN_HEIGHT, DESIGN_WIDTH, TEXT_BOX_WIDTH_SLACK } from './measures'
import { BOX_SCALE_RANGE, textLengths } from './style'

export interface BoxSize {
  width: number
  height: number
}

/** In pixels of the design frame, at a width or as wide as the text; nothing where texts can't be measured. */
export type MeasureBox = (widthPx?: number) => BoxSize | undefined

const SMALLEST_HEIGHT = 8

const scaleFactor = (value: number | undefined): number => clamp(finiteOr(value, 1), ...BOX_SCALE_RANGE)

export function resolveTextBox(
  text: string,
  style: Partial<TextStyle>,
  measure: MeasureBox = () => undefined,
): TextBox {
  const { fontSize, lineSpacing, letterSpacing } = textLengths(style)
  const isScaled = style.boxScaleX !== undefined || style.boxScaleY !== undefined
  const isManual = style.boxAuto === false && !isScaled

  const unbroken = measure()
  const natural = unbroken
    ? clamp(((unbroken.width + TEXT_BOX_WIDTH_SLACK) / DESIGN_WIDTH) * 100, NARROWEST_BOX, MAX_AUTO_SUBTITLE_BOX_WIDTH)
    : estimateTextBoxSize(text, fontSize, lineSpacing, letterSpacing).width
  const wanted = isScaled ? natural * scaleFactor(style.boxScaleX) : (isManual && style.boxWidth) || natural
  const width = Math.max(1, wanted)

  const broken = measure((width * DESIGN_WIDTH) / 100)
  const content = broken
    ? (broken.height / DESIGN_HEIGHT) * 100
    : estimateTextBoxHeightPercent(text, fontSize, width, lineSpacing, letterSpacing)
  const least = isScaled
    ? Math.max(SMALLEST_HEIGHT, content) * scaleFactor(style.boxScaleY)
    : Math.max(SMALLEST_HEIGHT, (isManual && style.boxHeight) || 0)

  const extend = resolveTextBackgroundExtend(style)
  return { widthPercent: width * extend.x, heightPercent: Math.max(content, least) * extend.y }
}
