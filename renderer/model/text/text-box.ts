import { type BoxSize, resolveTextBox } from '../../../common/text/box'
import { DESIGN_WIDTH } from '../../../common/text/measures'
import type { KeywordLayoutOptions } from './keyword-highlight'
import { measureTextBox } from './measure'
import type { AnyTextStyle } from './text-css'

/** Pixels of the design frame for a width in percent. */
export const boxWidthPx = (widthPercent: number): number => (widthPercent * DESIGN_WIDTH) / 100

/** Size of a text's box in percent of the design frame, its background included. Outside a page it is estimated. */
export function textBoxSize(text: string, style: AnyTextStyle = {}, keywords?: KeywordLayoutOptions): BoxSize {
  const box = resolveTextBox(text, style, (widthPx) => measureTextBox(text, style, widthPx, keywords))
  return { width: box.widthPercent, height: box.heightPercent }
}
