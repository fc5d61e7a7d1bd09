import { type RefObject, useEffect } from 'react'

/** Scrolls the marked entry of a list into view whenever the key changes. */
export function useRevealActive(list: RefObject<HTMLElement | null>, revealKey: string | undefined): void {
  useEffect(() => {
    if (revealKey) list.current?.querySelector('[data-active]')?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  }, [list, revealKey])
}
