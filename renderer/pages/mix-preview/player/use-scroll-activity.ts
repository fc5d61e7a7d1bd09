import { useCallback, useEffect, useRef, useState } from 'react'

const SHOWN_AFTER_SCROLL_MS = 800

/** Whether a box is being scrolled, or was a moment ago. */
export function useScrollActivity() {
  const [isScrolling, setScrolling] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const onScroll = useCallback(() => {
    setScrolling(true)
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setScrolling(false), SHOWN_AFTER_SCROLL_MS)
  }, [])
  return { isScrolling, onScroll }
}
