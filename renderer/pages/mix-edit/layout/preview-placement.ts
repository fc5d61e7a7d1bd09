import { clamp } from '../../../../common/numbers'
import { EDITOR_DESIGN_WIDTH, MAX_SIDE_WIDTH, MIX_CARD_HEADER_HEIGHT, type Rect } from './measures'
import type { SideLayout } from './side-layout'

/** In the top row, beside the timeline at its left or its right, or above everything. */
export type PreviewLayoutMode = 'half' | 'left' | 'full' | 'floating'

/** What a button of the preview's header does: the last two take their own placement back. */
export function placementAfter(mode: PreviewLayoutMode, pressed: PreviewLayoutMode): PreviewLayoutMode {
  if (pressed !== mode) return pressed
  if (pressed === 'full') return 'left'
  return pressed === 'floating' ? 'half' : pressed
}

export const widestSide = (mode: PreviewLayoutMode, sx: number): number =>
  mode === 'left' || mode === 'full' ? Math.max(MAX_SIDE_WIDTH, EDITOR_DESIGN_WIDTH * sx) : MAX_SIDE_WIDTH

export interface PreviewPlacement extends Rect {
  headerHeight: number
  /** Where the timeline lies beside a preview that reaches down to the bottom. */
  timelineInset: { left: number; right: number } | { left: number; width: number } | null
}

export interface PlacementInput {
  mode: PreviewLayoutMode
  /** Where the user left the floating preview. */
  floatPos?: Pick<Rect, 'left' | 'top'>
  headerHeight?: number
  sideLayout: SideLayout
  topRowHeight: number
  pageHeight: number
}

const FLOATING_MIN_WIDTH = 320
const FLOATING_MAX_WIDTH = 520
const FLOATING_MIN_HEIGHT = 260
const LEAST = 240

export function previewPlacement(input: PlacementInput): PreviewPlacement {
  const { mode, floatPos, headerHeight = MIX_CARD_HEADER_HEIGHT, sideLayout, topRowHeight, pageHeight } = input
  const { middleLeft, middleWidth, leftBackgroundWidth, padX, padY, gapX, cardsTop } = sideLayout
  const left = Math.round(middleLeft)
  const width = Math.round(middleWidth)
  if (mode === 'floating') {
    const floatWidth = Math.round(clamp(0.6 * middleWidth, FLOATING_MIN_WIDTH, FLOATING_MAX_WIDTH))
    const wanted = Math.round((floatWidth * 16) / 9) + headerHeight
    return {
      left: floatPos?.left ?? Math.round(middleLeft + 16),
      top: floatPos?.top ?? Math.round(cardsTop + 8),
      width: floatWidth,
      height: Math.max(FLOATING_MIN_HEIGHT, Math.min(wanted, Math.round(pageHeight - 2 * padY))),
      headerHeight,
      timelineInset: null,
    }
  }
  const docked = { left, top: cardsTop, width, headerHeight }
  if (mode === 'half') return { ...docked, height: Math.round(topRowHeight), timelineInset: null }
  const height = Math.max(LEAST, Math.round(pageHeight - padY - cardsTop))
  const timelineInset =
    mode === 'left'
      ? { left: Math.round(middleLeft + width + gapX), right: padX }
      : { left: padX, width: Math.max(LEAST, Math.round(leftBackgroundWidth)) }
  return { ...docked, height, timelineInset }
}
