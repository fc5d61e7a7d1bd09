import { type RefObject, useCallback, useLayoutEffect, useRef } from 'react'
import type { TaskShot } from '../../../../common/records/remix'

/** Whoever adds a shot wants to write into it: the caret goes there as soon as its row is on the board. */
export function useNewShotFocus(board: RefObject<HTMLElement | null>, shots: readonly TaskShot[]) {
  /** Those that were there when another one was asked for. */
  const known = useRef<ReadonlySet<string>>(undefined)
  useLayoutEffect(() => {
    const added = known.current && shots.find(({ shotId }) => !known.current?.has(shotId))
    if (!added) return
    known.current = undefined
    board.current?.querySelector<HTMLElement>(`[data-shot-id="${CSS.escape(added.shotId)}"] textarea`)?.focus()
  }, [board, shots])
  return useCallback(
    async (add: () => Promise<boolean>): Promise<boolean> => {
      known.current = new Set(shots.map(({ shotId }) => shotId))
      const isAdded = await add()
      known.current = undefined
      return isAdded
    },
    [shots],
  )
}
