import { useEffect, useRef } from 'react'

/** For what opens above a page: takes the focus to the element with this reference, and gives it back at the end. */
export function useOpeningFocus<Target extends HTMLElement>() {
  const target = useRef<Target>(null)
  useEffect(() => {
    const before = document.activeElement
    target.current?.focus()
    return () => {
      if (before instanceof HTMLElement) before.focus()
    }
  }, [])
  return target
}
