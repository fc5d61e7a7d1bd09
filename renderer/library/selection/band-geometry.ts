export interface BandRect {
  left: number
  top: number
  width: number
  height: number
}
export interface BandPoint {
  x: number
  y: number
}

export const RUBBER_BAND_EDGE_ZONE = 56
export const RUBBER_BAND_MAX_SCROLL_STEP = 26

export const rectFromPoints = (a: BandPoint, b: BandPoint): BandRect => ({
  left: Math.min(a.x, b.x),
  top: Math.min(a.y, b.y),
  width: Math.abs(a.x - b.x),
  height: Math.abs(a.y - b.y),
})

/** Touching edges do not count. */
export const rectsIntersect = (a: BandRect, b: BandRect): boolean =>
  a.left < b.left + b.width && b.left < a.left + a.width && a.top < b.top + b.height && b.top < a.top + a.height

/** Pixels to scroll in one frame, along one axis, for a pointer near or beyond an edge. */
export function edgeScrollStep(pointer: number, start: number, end: number): number {
  const step = (depth: number) => Math.min(RUBBER_BAND_MAX_SCROLL_STEP, (depth / RUBBER_BAND_EDGE_ZONE) * 26)
  const before = start + RUBBER_BAND_EDGE_ZONE - pointer
  const after = pointer - (end - RUBBER_BAND_EDGE_ZONE)
  if (before > 0) return -step(before)
  return after > 0 ? step(after) : 0
}

/** A point of the window in the content of a scrolled element. */
export function toContentPoint(container: Element, { x, y }: BandPoint): BandPoint {
  const { left, top } = container.getBoundingClientRect()
  return { x: x - left + container.scrollLeft, y: y - top + container.scrollTop }
}

/** An element's place in the content of its scrolled container. */
export function toContainerRect(container: Element, element: Element): BandRect {
  const { left, top, width, height } = element.getBoundingClientRect()
  const corner = toContentPoint(container, { x: left, y: top })
  return { left: corner.x, top: corner.y, width, height }
}
