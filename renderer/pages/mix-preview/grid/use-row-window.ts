import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { useLatest } from '../../../ui/use-latest'

export interface RowWindow {
  /** The scrolled box; its first element holds the rows. */
  scroller: RefObject<HTMLDivElement | null>
  /** Of the rows. */
  width: number
  /** Rows that are drawn: from this one up to, not including, the last. */
  first: number
  last: number
}

export interface RowWindowOptions {
  /** Further rows above and below those in view. */
  overscan: number
  /** Until the box is measured. */
  assumed: { width: number; height: number }
  /** The rows of a box of this width. */
  layout: (width: number) => { count: number; pitch: number }
}

/** Rows of one height, of which only those near the visible part are drawn. Scrolling within a row changes nothing. */
export function useRowWindow({ overscan, assumed, layout }: RowWindowOptions): RowWindow {
  const scroller = useRef<HTMLDivElement>(null)
  const [{ width, height, top }, setBox] = useState({ ...assumed, top: 0 })
  const latest = useLatest(layout)

  useLayoutEffect(() => {
    const box = scroller.current
    if (!box) return
    const measure = () =>
      setBox((now) => {
        const width = (box.firstElementChild ?? box).clientWidth || now.width
        const height = box.clientHeight || now.height
        const top = Math.floor(box.scrollTop / latest.current(width).pitch)
        return width === now.width && height === now.height && top === now.top ? now : { width, height, top }
      })
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(box)
    box.addEventListener('scroll', measure, { passive: true })
    return () => {
      observer.disconnect()
      box.removeEventListener('scroll', measure)
    }
  }, [latest])

  const { count, pitch } = layout(width)
  const inView = Math.ceil(height / pitch) + 1
  return { scroller, width, first: Math.max(0, top - overscan), last: Math.min(count, top + inView + overscan) }
}
