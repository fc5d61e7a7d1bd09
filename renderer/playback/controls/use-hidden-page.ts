import { type RefObject, useEffect } from 'react'
import { useLatest } from '../../ui/use-latest'

/** Calls back when the page around the element is no longer shown. Hidden pages stay laid out, and their media play on. */
export function useHiddenPage(element: RefObject<HTMLElement | null>, onHidden: () => void): void {
  const hide = useLatest(onHidden)
  useEffect(() => {
    const page = element.current?.closest<HTMLElement>('.page-keepalive')
    if (!page) return
    const check = () => page.hidden && hide.current()
    check()
    const observer = new MutationObserver(check)
    observer.observe(page, { attributes: true, attributeFilter: ['hidden'] })
    return () => observer.disconnect()
  }, [element, hide])
}
