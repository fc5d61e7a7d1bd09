// The three columns above the timeline. The left one is served first, the middle one never gets too narrow to watch.
import { clamp } from '../../../../common/numbers'
import {
  EDITOR_CARD_GAP,
  EDITOR_CARD_TOP_INSET,
  EDITOR_DESIGN_WIDTH,
  EDITOR_WORKSPACE_PADDING,
  MAX_SIDE_WIDTH,
  MIN_MIDDLE_WIDTH,
  MIN_SIDE_WIDTH,
} from './measures'

/** Design widths of the columns; what the user adds or takes away is kept in pixels. */
const LEFT_BASE_WIDTH = 525
const LEFT_MATERIAL_BASE_WIDTH = 519
const RIGHT_BASE_WIDTH = 260

export type Side = 'left' | 'right'

/** What the user changed: the left column by less, the right one by more. */
export interface SideDeltas {
  left: number
  right: number
}
export const INITIAL_DELTAS: SideDeltas = { left: 0, right: 176 }

export interface SideLayout {
  leftDelta: number
  rightDelta: number
  leftBackgroundWidth: number
  leftMaterialWidth: number
  leftLeft: number
  middleLeft: number
  middleWidth: number
  rightLeft: number
  rightWidth: number
  padX: number
  gapX: number
  padY: number
  gapY: number
  cardsTop: number
}

export const clampSideDelta = (base: number, delta: number, side: Side, maxSide = MAX_SIDE_WIDTH): number =>
  side === 'left'
    ? clamp(delta, base - maxSide, base - MIN_SIDE_WIDTH)
    : clamp(delta, MIN_SIDE_WIDTH - base, maxSide - base)

/** What the three columns share at a scale. */
const columnsWidth = (sx: number) => EDITOR_DESIGN_WIDTH * sx - 2 * EDITOR_WORKSPACE_PADDING - 2 * EDITOR_CARD_GAP

/** What a side column may take of it when the other one leaves it `rest`. */
const roomBeside = (sx: number, rest: number) => Math.max(MIN_SIDE_WIDTH, columnsWidth(sx) - rest - MIN_MIDDLE_WIDTH)

export function sideLayout(sx: number, deltas: SideDeltas, maxSide = MAX_SIDE_WIDTH): SideLayout {
  const leftDelta = clampSideDelta(LEFT_BASE_WIDTH * sx, deltas.left, 'left', maxSide)
  const rightDelta = clampSideDelta(RIGHT_BASE_WIDTH * sx, deltas.right, 'right', maxSide)
  const atLeast = (width: number) => Math.max(MIN_SIDE_WIDTH, width)
  const leftWidth = Math.min(atLeast(LEFT_BASE_WIDTH * sx - leftDelta), roomBeside(sx, MIN_SIDE_WIDTH))
  const rightWidth = Math.min(atLeast(RIGHT_BASE_WIDTH * sx + rightDelta), roomBeside(sx, leftWidth))
  const middleWidth = Math.max(MIN_MIDDLE_WIDTH, columnsWidth(sx) - leftWidth - rightWidth)
  const leftLeft = EDITOR_WORKSPACE_PADDING
  const middleLeft = leftLeft + leftWidth + EDITOR_CARD_GAP
  return {
    leftDelta,
    rightDelta,
    leftBackgroundWidth: leftWidth,
    leftMaterialWidth: Math.min(atLeast(LEFT_MATERIAL_BASE_WIDTH * sx - leftDelta), leftWidth),
    leftLeft,
    middleLeft,
    middleWidth,
    rightLeft: middleLeft + middleWidth + EDITOR_CARD_GAP,
    rightWidth,
    padX: EDITOR_WORKSPACE_PADDING,
    gapX: EDITOR_CARD_GAP,
    padY: EDITOR_WORKSPACE_PADDING,
    gapY: EDITOR_CARD_GAP,
    cardsTop: EDITOR_CARD_TOP_INSET,
  }
}

/** The deltas that give the columns the widths they have. */
export const deltasOf = (sx: number, left: number, right: number): SideDeltas => ({
  left: LEFT_BASE_WIDTH * sx - left,
  right: right - RIGHT_BASE_WIDTH * sx,
})

export interface SideDrag {
  side: Side
  /** The side's delta when it was taken hold of. */
  originDelta: number
  /** How far the pointer went to the right. */
  distance: number
}

/** The column that is dragged pushes the middle one, then the other side; it never makes that one wider. */
export function dragSide(sx: number, layout: SideLayout, drag: SideDrag, maxSide = MAX_SIDE_WIDTH): SideDeltas {
  const { side, originDelta, distance } = drag
  const base = side === 'left' ? LEFT_BASE_WIDTH * sx : RIGHT_BASE_WIDTH * sx
  const delta = clampSideDelta(base, originDelta - distance, side, maxSide)
  const wanted = Math.max(MIN_SIDE_WIDTH, side === 'left' ? base - delta : base + delta)
  const width = Math.min(roomBeside(sx, MIN_SIDE_WIDTH), wanted)
  const others = (other: number) => Math.min(other, roomBeside(sx, width))
  return side === 'left'
    ? deltasOf(sx, width, others(layout.rightWidth))
    : deltasOf(sx, others(layout.leftBackgroundWidth), width)
}
