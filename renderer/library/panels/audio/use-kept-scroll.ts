import { type RefObject, useLayoutEffect, useRef } from 'react'

/** Gives each place of a list its own scroll position, kept while the panel lives. */
export function useKeptScroll(scroller: RefObject<HTMLElement | null>, place: string, ready: boolean): void {
  const positions = useRef(new Map<string, number>())
  useLayoutEffect(() => {
    const element = scroller.current
    if (!element || !ready) return
    // The grid takes its full height in the next frame.
    const frame = requestAnimationFrame(() => {
      element.scrollTop = positions.current.get(place) ?? 0
    })
    // What the browser scrolls by itself, because a list grew shorter, is not the user's place.
    let byHand = false
    const touch = () => {
      byHand = true
    }
    const keep = () => {
      if (byHand) positions.current.set(place, element.scrollTop)
    }
    const stop = new AbortController()
    for (const name of ['wheel', 'touchstart', 'pointerdown', 'keydown'])
      element.addEventListener(name, touch, { signal: stop.signal, passive: true })
    element.addEventListener('scroll', keep, { signal: stop.signal, passive: true })
    return () => {
      cancelAnimationFrame(frame)
      stop.abort()
    }
  }, [scroller, place, ready])
}
