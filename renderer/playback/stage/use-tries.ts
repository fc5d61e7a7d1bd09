import { useEffect, useRef, useState } from 'react'
import { RETRY_DELAYS_MS } from '../engine/media-failure'

export interface Tries {
  /** How often it was begun anew; as the `key` of an element, it makes the element load again. */
  count: number
  /** It failed, and may work soon. */
  tryAgain: () => void
}

/** For what loads by itself. The first tries follow soon, all later ones after this time. */
export function useTries(laterMs: number): Tries {
  const [count, setCount] = useState(0)
  const timer = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])
  const tryAgain = () => {
    clearTimeout(timer.current)
    timer.current = window.setTimeout(() => setCount(count + 1), RETRY_DELAYS_MS[count] ?? laterMs)
  }
  return { count, tryAgain }
}
