/*
 * Measures an element before the first paint and again whenever it is resized, and keeps the
 * result as state.
 */
import { type RefObject, useLayoutEffect, useState } from 'react'

export interface BoardSize {
  width: number
  height: number
}

/** The visible part of the scrolling board. */
export function useBoardSize(board: RefObject<HTMLElement | null>): BoardSize {
  const [size, setSize] = useState<BoardSize>({ width: 0, height: 0 })
  useLayoutEffect(() => {
    const element = board.current
    if (!element) return
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = element
      // Returning the known object lets React skip the render when neither side has changed.
      setSize((known) => (known.width === width && known.height === height ? known : { width, height }))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [board])
  return size
}
