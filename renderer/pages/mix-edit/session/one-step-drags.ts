import type { PointerEvent } from 'react'
import type { TimelineOrders } from './timeline-orders'

const DRAGGED = 'input[type=range], [role=slider]'

/** What a slider or a field of colours changes while the button is held, one undo takes back. */
export const oneStepDrags =
  ({ beginGesture, endGesture }: TimelineOrders) =>
  ({ target }: PointerEvent): void => {
    if (!(target instanceof Element && target.closest(DRAGGED))) return
    beginGesture()
    const stop = new AbortController()
    const end = () => {
      stop.abort()
      endGesture()
    }
    for (const name of ['pointerup', 'pointercancel'])
      window.addEventListener(name, end, { capture: true, signal: stop.signal })
  }
