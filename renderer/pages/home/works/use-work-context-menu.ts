import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { RemixWork } from '../../../../common/records/remix'

/** So long the menu waits for a pointer that left it. */
const HOVER_CLOSE_MS = 260

export interface WorkMenuPlace {
  /** In window coordinates. */
  x: number
  y: number
  /** Where the menu ends when it has no room below `y`. */
  above: number
  /** Has the focus when the menu is done with. */
  opener: HTMLElement | null
  /** Opened by keyboard, it takes the focus. */
  byKeyboard?: boolean
}
export interface WorkMenuState extends WorkMenuPlace {
  work: RemixWork
}

/** The one menu that the cards of a view share. */
export function useWorkContextMenu() {
  const [menu, setMenu] = useState<WorkMenuState | null>(null)
  const timer = useRef<number>(undefined)
  const hoverStart = useCallback(() => clearTimeout(timer.current), [])
  useEffect(() => hoverStart, [hoverStart])
  const actions = useMemo(
    () => ({
      hoverStart,
      hoverEnd() {
        hoverStart()
        timer.current = window.setTimeout(() => setMenu(null), HOVER_CLOSE_MS)
      },
      open(work: RemixWork, place: WorkMenuPlace) {
        hoverStart()
        setMenu({ work, ...place })
      },
      close() {
        hoverStart()
        setMenu(null)
      },
    }),
    [hoverStart],
  )
  return { menu, ...actions }
}

export type WorkContextMenuState = ReturnType<typeof useWorkContextMenu>
