import type { PointerEvent as ReactPointerEvent } from 'react'

export interface PointerDrag {
  /** Pixels from where the pointer was pressed. */
  onMove: (across: number, down: number) => void
  onEnd: () => void
}

/** Follows the pointer that was pressed, and no other one. Answers a function that ends it. */
export function startPointerDrag(event: ReactPointerEvent<HTMLElement>, { onMove, onEnd }: PointerDrag): () => void {
  event.preventDefault()
  event.stopPropagation()
  const { pointerId, clientX, clientY, currentTarget } = event
  currentTarget.setPointerCapture(pointerId)
  const stop = new AbortController()
  const end = () => {
    if (stop.signal.aborted) return
    stop.abort()
    onEnd()
  }
  const follow = (moved: PointerEvent) => {
    if (moved.pointerId === pointerId) onMove(moved.clientX - clientX, moved.clientY - clientY)
  }
  const release = (released: PointerEvent) => {
    if (released.pointerId === pointerId) end()
  }
  const { signal } = stop
  window.addEventListener('pointermove', follow, { signal })
  window.addEventListener('pointerup', release, { signal })
  window.addEventListener('pointercancel', release, { signal })
  return end
}
