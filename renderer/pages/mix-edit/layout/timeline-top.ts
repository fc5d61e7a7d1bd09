// The line between the cards and the timeline, in design units, so that it keeps its place when the window changes.
import { clamp } from '../../../../common/numbers'
import { EDITOR_CARD_GAP, EDITOR_CARD_TOP_INSET, EDITOR_DESIGN_HEIGHT, EDITOR_WORKSPACE_PADDING } from './measures'

export const DEFAULT_TIMELINE_TOP = 586
const MIN_TOP_ROW_HEIGHT = 240
const MIN_TIMELINE_HEIGHT = 380

/** A page without a height has no scale to divide by. */
export const usableScale = (sy: number): number => Math.max(sy, 0.001)

export const topRowHeight = (timelineTop: number, sy: number): number =>
  Math.max(0, timelineTop * usableScale(sy) - EDITOR_CARD_TOP_INSET - EDITOR_CARD_GAP)

/** The default is always allowed, however low the window. */
export const timelineTopRange = (sy: number): { lowest: number; highest: number } => ({
  lowest: MIN_TOP_ROW_HEIGHT + (EDITOR_CARD_TOP_INSET + EDITOR_CARD_GAP) / usableScale(sy),
  highest: Math.max(
    DEFAULT_TIMELINE_TOP,
    EDITOR_DESIGN_HEIGHT - (MIN_TIMELINE_HEIGHT + EDITOR_WORKSPACE_PADDING) / usableScale(sy),
  ),
})

export function clampTimelineTop(timelineTop: number, sy: number): number {
  const { lowest, highest } = timelineTopRange(sy)
  return clamp(timelineTop, lowest, Math.max(lowest, highest))
}
