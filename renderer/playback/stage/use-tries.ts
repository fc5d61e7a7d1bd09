import { useEffect, useRef, useState } from 'react'
import { RETRY_DELAYS_MS } from '../engine/media-failure'
import { isResting } from '../engine/retries'

export interface Tries {
  /** How often it was begun anew; as the `key` of an element, it makes the element load again. */
  count: number
  /** Hears of the failure. It may work soon. */
  tryAgain: (event: { currentTarget: EventTarget | null }) => void
}

/** For what loads by itself. The first tries follow soon, all later ones after this time. */
export function useTries(laterMs: number): Tries {
  const [count, setCount] = useState(0)
  const timer = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])
  const tryAgain: Tries['tryAgain'] = ({ currentTarget: element }) => {
    const wait = (milliseconds: number) => {
      const goOn = () => (element instanceof Element && isResting(element) ? wait(laterMs) : setCount(count + 1))
      clearTimeout(timer.current)
      timer.current = window.setTimeout(goOn, milliseconds)
    }
    wait(RETRY_DELAYS_MS[count] ?? laterMs)
  }
  return { count, tryAgain }
}
