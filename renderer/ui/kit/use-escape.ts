import { useEffect } from 'react'
import { useLatest } from '../use-latest'
import { isOverlayPageShown, useOverlayPage } from './page-overlay'

interface Layer {
  page: string | null
  close: () => void
}

/** In the order opened: the key goes to the last one that can be seen, and to no other. */
const layers: Layer[] = []

function closeTopLayer(event: KeyboardEvent) {
  // It also ends the choice of Chinese characters, and menus and fields that took it have prevented the rest.
  if (event.key !== 'Escape' || event.isComposing || event.defaultPrevented) return
  const top = layers.findLast(({ page }) => isOverlayPageShown(page))
  if (!top) return
  event.preventDefault()
  top.close()
}

/** Closes what lies above the page, wherever the focus is. While not active it lets the key pass. */
export function useEscape(onEscape: () => void, active = true): void {
  const latest = useLatest(onEscape)
  const page = useOverlayPage()
  useEffect(() => {
    if (!active) return
    const layer = { page, close: () => latest.current() }
    if (!layers.length) window.addEventListener('keydown', closeTopLayer)
    layers.push(layer)
    return () => {
      layers.splice(layers.indexOf(layer), 1)
      if (!layers.length) window.removeEventListener('keydown', closeTopLayer)
    }
  }, [page, active, latest])
}
