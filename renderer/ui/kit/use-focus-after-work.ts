import { useEffect, useRef } from 'react'
import { useLatest } from '../use-latest'

/**
 * For a button that rests while its work runs, by which it loses the focus: it has it again afterwards, unless
 * the user has gone on elsewhere. A button that still rests leaves it to `instead`.
 */
export function useFocusAfterWork(busy: boolean, instead?: () => HTMLElement | null | undefined) {
  const button = useRef<HTMLButtonElement>(null)
  const fallback = useLatest(instead)
  useEffect(() => {
    if (!busy) return
    return () => {
      const { current } = button
      if (!current || document.activeElement !== document.body) return
      ;(current.disabled ? fallback.current?.() : current)?.focus()
    }
  }, [busy, fallback])
  return button
}
