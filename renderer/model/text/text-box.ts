import { clamp, finiteOr } from '../../../common/numbers'
import { estimateTextBoxHeightPercent, estimateTextBoxSize } from '../../../common/text-layout'
import { DESIGN_HEIGHT, DESIGN_WIDTH, TEXT_BOX_WIDTH_SLACK } from '../../../common/text-metrics'
import { resolveTextBackgroundExtend } from '../../../common/text-paint'
import type { KeywordLayoutOptions } from './keyword-highlight'
import { type BoxSize, measureTextBox } from './measure'
import { type AnyTextStyle, resolveMeasureStyle } from './text-css'

const SMALLEST_HEIGHT = 8

/** Pixels of the design frame for a width in percent. */
export const boxWidthPx = (widthPercent: number): number => (widthPercent * DESIGN_WIDTH) / 100

const scaleFactor = (value: number | undefined): number => clamp(finiteOr(value, 1), 0.02, 4)

/** Size of a text's box in percent of the design frame, its background included. Outside a page it is estimated. */
export function textBoxSize(text: string, style: AnyTextStyle = {}, keywords?: KeywordLayoutOptions): BoxSize {
  const { fontSize, lineSpacing, letterSpacing } = resolveMeasureStyle(style)
  const isScaled = style.boxScaleX !== undefined || style.boxScaleY !== undefined
  const isManual = style.boxAuto === false && !isScaled

  const unbroken = measureTextBox(text, style, undefined, keywords)
  const natural = unbroken
    ? clamp(((unbroken.width + TEXT_BOX_WIDTH_SLACK) / DESIGN_WIDTH) * 100, 12, 88)
    : estimateTextBoxSize(text, fontSize, lineSpacing, letterSpacing).width
  const wanted = isScaled ? natural * scaleFactor(style.boxScaleX) : (isManual && style.boxWidth) || natural
  const width = Math.max(1, wanted)

  const broken = measureTextBox(text, style, boxWidthPx(width), keywords)
  const content = broken
    ? (broken.height / DESIGN_HEIGHT) * 100
    : estimateTextBoxHeightPercent(text, fontSize, width, lineSpacing, letterSpacing)
  const least = isScaled
    ? Math.max(SMALLEST_HEIGHT, content) * scaleFactor(style.boxScaleY)
    : Math.max(SMALLEST_HEIGHT, (isManual && style.boxHeight) || 0)

  const extend = resolveTextBackgroundExtend(style)
  return { width: width * extend.x, height: Math.max(content, least) * extend.y }
}
