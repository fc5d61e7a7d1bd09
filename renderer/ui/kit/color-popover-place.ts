import type { CSSProperties } from 'react'

export const COLOR_POPOVER_WIDTH = 280
/** Assumed when choosing a side. */
export const COLOR_POPOVER_HEIGHT = 384
export const COLOR_POPOVER_GAP = 6
const WINDOW_MARGIN = 8

/** The visible part of the nearest element that cuts off what it holds, or null. */
export function nearestClippingRect(element: Element): DOMRect | null {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const { overflowX, overflowY } = getComputedStyle(parent)
    if (/auto|hidden|scroll|clip/.test(overflowX + overflowY)) return parent.getBoundingClientRect()
  }
  return null
}

/** Below the button, or above it where there is more room; null when the button is scrolled away or not drawn. */
export function placeColorPopover(button: Element): CSSProperties | null {
  const place = button.getBoundingClientRect()
  if (place.width === 0 && place.height === 0) return null
  const clip = nearestClippingRect(button)
  if (clip && (place.bottom <= clip.top || place.top >= clip.bottom)) return null
  const left = Math.max(WINDOW_MARGIN, Math.min(place.left, innerWidth - COLOR_POPOVER_WIDTH - WINDOW_MARGIN))
  const room = innerHeight - place.bottom
  return room >= COLOR_POPOVER_HEIGHT + COLOR_POPOVER_GAP || room >= place.top
    ? { left, top: place.bottom + COLOR_POPOVER_GAP }
    : { left, bottom: innerHeight - place.top + COLOR_POPOVER_GAP }
}
