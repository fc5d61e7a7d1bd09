import { type RefObject, useEffect, useRef } from 'react'

const STEP = 9

/** While something is dragged near an edge of a scrolled element, the element moves on. */
export function useEdgeScroll(scroller: RefObject<HTMLElement | null>) {
  const frame = useRef(0)
  const direction = useRef(0)
  const stop = () => {
    cancelAnimationFrame(frame.current)
    direction.current = 0
  }
  useEffect(() => () => cancelAnimationFrame(frame.current), [])

  const run = () => {
    const element = scroller.current
    const before = element?.scrollTop
    element?.scrollBy(0, STEP * direction.current)
    if (element?.scrollTop === before) stop()
    else frame.current = requestAnimationFrame(run)
  }
  const follow = (clientY: number) => {
    if (!scroller.current) return
    const { top, bottom, height } = scroller.current.getBoundingClientRect()
    const zone = Math.min(64, Math.max(32, height * 0.3))
    const next = clientY < top + zone ? -1 : clientY > bottom - zone ? 1 : 0
    if (next === direction.current) return
    stop()
    direction.current = next
    if (next) frame.current = requestAnimationFrame(run)
  }
  return { follow, stop }
}
