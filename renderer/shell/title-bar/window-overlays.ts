import type { Bridge } from '../../../bridge/objects'
import { applyMaskedTitleBarOverlay } from './caption-overlay'
import { isVisibleColor } from './colors'

export interface WindowOverlay {
  position: string
  backgroundColor: string
  top: number
  left: number
  width: number
  height: number
}
interface Viewport {
  width: number
  height: number
}

const CANDIDATES = ['inset-0', 'fixed', 'overlay', 'modal'].map((word) => `[class*="${word}"]`).join()
const COVERED_SHARE = 0.9
const LARGEST_OFFSET_PX = 4

const covers = (overlay: WindowOverlay, { width, height }: Viewport) =>
  ['fixed', 'absolute'].includes(overlay.position) &&
  overlay.width >= width * COVERED_SHARE &&
  overlay.height >= height * COVERED_SHARE

const viewport = () => ({ width: window.innerWidth, height: window.innerHeight })

/** What lies over the whole window, in document order. */
export function collectFullWindowOverlays(): WindowOverlay[] {
  const found = [...document.querySelectorAll(CANDIDATES)].flatMap((element) => {
    const { position, backgroundColor, display, visibility, opacity } = getComputedStyle(element)
    if (display === 'none' || visibility === 'hidden' || opacity === '0') return []
    const { top, left, width, height } = element.getBoundingClientRect()
    return [{ position, backgroundColor, top, left, width, height }]
  })
  return found.filter((overlay) => covers(overlay, viewport()))
}

/** The colour of the first one that dims the page. */
export function pickOverlayBackdrop(overlays: readonly WindowOverlay[], window: Viewport): string | undefined {
  if (!(window.width > 0 && window.height > 0)) return undefined
  return overlays.find(
    (overlay) =>
      covers(overlay, window) &&
      overlay.top <= LARGEST_OFFSET_PX &&
      overlay.left <= LARGEST_OFFSET_PX &&
      isVisibleColor(overlay.backgroundColor),
  )?.backgroundColor
}

/** Dims the caption buttons together with the page. Dialogs open in the body or in the overlay root of a page. */
export function watchFullWindowOverlays(): () => void {
  const { api }: Partial<Bridge> = window
  if (api?.platform !== 'win32') return () => {}
  let dimmed = false
  const follow = () => {
    const backdrop = pickOverlayBackdrop(collectFullWindowOverlays(), viewport())
    if (backdrop || dimmed) applyMaskedTitleBarOverlay(backdrop)
    dimmed = Boolean(backdrop)
  }
  const observer = new MutationObserver(() => {
    observeRoots()
    follow()
  })
  const observeRoots = () => {
    for (const root of [document.body, ...document.querySelectorAll('[data-page-overlay]')])
      observer.observe(root, { childList: true, attributeFilter: ['data-page-overlay-active'] })
  }
  observeRoots()
  return () => observer.disconnect()
}
