/*
 * Turns the columns, the preview's mode and the timeline's top into places for the cards, the
 * lines between them and the timeline. It stores nothing, so it has to run again when an input
 * changes. The mode decides which side card reaches the bottom: the left one in 'left', the right
 * one in 'full', neither in the other modes.
 */
import { EDITOR_CARD_GAP, MIX_CARD_HEADER_HEIGHT, type Rect } from './measures'
import type { PreviewLayoutMode, PreviewPlacement } from './preview-placement'
import type { SideLayout } from './side-layout'
import { usableScale } from './timeline-top'

const LEAST_PANEL_HEIGHT = 80

interface Given {
  mode: PreviewLayoutMode
  sides: SideLayout
  topRow: number
  pageHeight: number
  placement: PreviewPlacement
  timelineTop: number
  sy: number
}

/**
 * `bottom` and `right` are distances from the page's far edges, as in CSS. The horizontal extent
 * is given by `left` with either `right` or `width`.
 */
export interface TimelineRect {
  top: number
  bottom: number
  left: number
  right?: number
  width?: number
}

export interface CardRects {
  left: Rect
  /** Empty while the preview floats elsewhere. */
  centre: Rect
  right: Rect
  leftResizer: Pick<Rect, 'left' | 'top' | 'height'>
  rightResizer: Pick<Rect, 'left' | 'top' | 'height'>
  timeline: TimelineRect
}

/** The cards around the preview. Beside one of full height, the side without the timeline reaches down as well. */
export function cardRects({ mode, sides, topRow, pageHeight, placement, timelineTop, sy }: Given): CardRects {
  const { leftLeft, leftBackgroundWidth, middleLeft, middleWidth, rightLeft, rightWidth, cardsTop, padX, padY } = sides
  // A page of 1000 with 4 above the cards and 8 below them gives 988. On a low page it does not
  // fall below the top row.
  const fullHeight = Math.max(topRow, Math.round(pageHeight) - cardsTop - padY)
  // Used for the left card alone, which may therefore be taller than the row beside it.
  const rowHeight = Math.max(topRow, LEAST_PANEL_HEIGHT + MIX_CARD_HEADER_HEIGHT)
  // In both modes one of the side cards reaches down, and both lines go along with it.
  const resizerHeight = mode === 'left' || mode === 'full' ? fullHeight : topRow
  return {
    left: {
      left: leftLeft,
      top: cardsTop,
      width: leftBackgroundWidth,
      height: mode === 'left' ? Math.max(rowHeight, fullHeight) : rowHeight,
    },
    centre: { left: middleLeft, top: cardsTop, width: middleWidth, height: topRow },
    right: { left: rightLeft, top: cardsTop, width: rightWidth, height: mode === 'full' ? fullHeight : topRow },
    leftResizer: {
      left: leftLeft + leftBackgroundWidth + EDITOR_CARD_GAP / 2,
      top: cardsTop,
      height: resizerHeight,
    },
    rightResizer: { left: middleLeft + middleWidth + EDITOR_CARD_GAP / 2, top: cardsTop, height: resizerHeight },
    timeline: {
      top: timelineTop * usableScale(sy),
      bottom: padY,
      ...(placement.timelineInset ?? { left: padX, right: padX }),
    },
  }
}
