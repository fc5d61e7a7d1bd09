import type { MixProject } from '../../../common/records/mix-project'
import { slotsOf } from '../../model/document/lookup'
import { ticksToPixels } from '../../model/document/time'
import { type RowPlace, type SlotEnds, shownEnd } from './layout'

/** How near an edge must come, in pixels at every zoom. */
const SNAP_PX = 8
/** What the edge that holds already has ahead of all others. */
const HOLD_PX = 4

export interface Snap {
  /** What is added to the wanted times. */
  shift: number
  /** The edge of the dragged clips that snapped, by its place in the list, and the time it snapped to. */
  edge: number
  tick: number
}

/**
 * Times to snap to; the dragged clips themselves are none. Of all rows only those beside the pointer count: two thousand
 * clips have an edge everywhere.
 */
export function snapTicks(
  project: MixProject,
  dragged: ReadonlySet<string>,
  playhead: number,
  besidePointer: readonly RowPlace[],
  slotEnds: SlotEnds,
): number[] {
  const slots = slotsOf(project).flatMap((slot) =>
    dragged.has(slot.id) ? [] : [slot.timelineStart, slotEnds.get(slot.id) ?? 0],
  )
  const edges = besidePointer.flatMap(({ track }) =>
    track.clips
      .filter((clip) => !dragged.has(clip.id))
      .flatMap((clip) => [clip.timelineStart, shownEnd(track, clip, slotEnds)]),
  )
  return [...new Set([0, playhead, ...slots, ...edges])]
}

/** The nearest pair of edge and tick, if any is near enough. */
export function snap(
  edges: readonly number[],
  ticks: readonly number[],
  pixelsPerSecond: number,
  held?: Snap,
): Snap | undefined {
  let nearest: Snap | undefined
  let least = SNAP_PX
  for (const tick of ticks) {
    for (const [edge, wanted] of edges.entries()) {
      const isHeld = held?.tick === tick && held.edge === edge
      const distance = Math.abs(ticksToPixels(tick - wanted, pixelsPerSecond)) - (isHeld ? HOLD_PX : 0)
      if (distance > least || (distance === least && nearest)) continue
      least = distance
      nearest = { shift: tick - wanted, edge, tick }
    }
  }
  return nearest
}
