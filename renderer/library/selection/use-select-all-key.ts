import { type RefObject, useEffect, useEffectEvent } from 'react'
import { isMeantForPage } from '../../ui/kit/meant-for-page'

/** Ctrl+A anywhere on the page means its cards, where the browser would mark all texts. */
export function useSelectAllKey(grid: RefObject<HTMLElement | null>, selectAll: () => void, enabled: boolean): void {
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const isKey = (event.ctrlKey || event.metaKey) && event.key.toLowerCase() === 'a'
    if (!isKey || !isMeantForPage(event) || !grid.current?.checkVisibility({ visibilityProperty: true })) return
    event.preventDefault()
    selectAll()
    // The next key, such as Delete, is about the cards as well.
    grid.current.focus({ preventScroll: true })
  })
  useEffect(() => {
    if (!enabled) return
    window.addEventListener('keydown', onKey)
    return () => window.removeEventListener('keydown', onKey)
  }, [enabled])
}
