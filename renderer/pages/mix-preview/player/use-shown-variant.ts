/*
 * Holds which variant is in the player, the last seek asked of it and the segment it reported, all
 * bound to the batch number. Showing a variant or clicking a row issues a seek request, and
 * followSegment brings the playing position back, from which activeRowOf finds the row to mark.
 */
import { useCallback, useRef } from 'react'
import type { VariantSeekRequest } from '../../../playback/variant-player/variant-player'
import { useStateOf } from '../use-state-of'
import type { VariantBatch } from '../variants/use-variant-batch'
import type { StructureRow } from './structure-rows'

interface Shown {
  /** Empty for the first variant. */
  id: string
  seekRequest?: VariantSeekRequest
  clickedRow?: string
  /** Position of the segment on screen, -1 when there is none. */
  segmentIndex: number
}

const FIRST: Shown = { id: '', segmentIndex: -1 }

/** What is in the player, and where it is. Another batch begins with its first variant. */
export function useShownVariant({ number, variants }: VariantBatch) {
  const [shown, change] = useStateOf(number, FIRST)
  const requests = useRef(0)
  // An id that is no longer in the batch falls back to the first variant; an empty batch gives
  // undefined.
  const variant = variants.find(({ id }) => id === shown.id) ?? variants[0]

  const show = useCallback(
    (id: string) => {
      // A fresh number makes two clicks on the same target distinct requests. The new state also
      // leaves out clickedRow, which belonged to the variant shown before.
      const requestId = ++requests.current
      change(() => ({ id, segmentIndex: -1, seekRequest: { requestId, seconds: 0, play: true } }))
    },
    [change],
  )
  const playRow = useCallback(
    ({ key, startSeconds, durationSeconds }: StructureRow) => {
      const requestId = ++requests.current
      const endSeconds = startSeconds + durationSeconds
      const seekRequest = { requestId, seconds: startSeconds, play: true, endSeconds }
      change((now) => ({ ...now, clickedRow: key, seekRequest }))
    },
    [change],
  )
  // Returns the same object when the segment has not changed, so repeated reports make no new
  // state.
  const followSegment = useCallback(
    (segmentIndex: number) => change((now) => (now.segmentIndex === segmentIndex ? now : { ...now, segmentIndex })),
    [change],
  )
  // The reported segment decides; the clicked row counts only while no row contains that segment.
  const activeRowOf = (rows: readonly StructureRow[]): string | undefined =>
    rows.find(({ segmentIndexes }) => segmentIndexes.includes(shown.segmentIndex))?.key ?? shown.clickedRow
  return { variant, seekRequest: shown.seekRequest, show, playRow, followSegment, activeRowOf }
}
