import { type RefObject, useLayoutEffect, useState } from 'react'
import { type ContentRect, fitContentRect } from '../../../common/frame-layout'
import { DESIGN_HEIGHT, DESIGN_WIDTH } from '../../../common/text/measures'

const NOWHERE: ContentRect = { left: 0, top: 0, width: 0, height: 0 }
const SMALLEST_CHANGE = 0.5
/** A bar this narrow beside the picture looks like a mistake. */
const HAIRLINE = 1.5

const isAlike = (a: ContentRect, b: ContentRect): boolean =>
  (Object.keys(a) as (keyof ContentRect)[]).every((side) => Math.abs(a[side] - b[side]) < SMALLEST_CHANGE)

/** Where a picture of this aspect ratio lies in an element of any size. Without a size while the element has none. */
export function useContentRect(element: RefObject<HTMLElement | null>, aspectRatio: number): ContentRect {
  const [rect, setRect] = useState(NOWHERE)
  useLayoutEffect(() => {
    const box = element.current
    if (!box) return
    const measure = () => {
      const size = { width: box.clientWidth, height: box.clientHeight }
      const fitted = fitContentRect(size, aspectRatio)
      const next = fitted.left + fitted.top < HAIRLINE ? { left: 0, top: 0, ...size } : fitted
      // A hidden page may have no size; what was drawn stays as it is.
      if (next.width > 0) setRect((current) => (isAlike(current, next) ? current : next))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(box)
    return () => observer.disconnect()
  }, [element, aspectRatio])
  return rect
}

export interface DesignColumn {
  left: number
  width: number
  /** Screen pixels for each design pixel. */
  scale: number
}

/** Texts and stickers lie in a portrait column in the middle of the frame, whatever its shape: as in films. */
export function designColumnOf({ width, height }: Pick<ContentRect, 'width' | 'height'>): DesignColumn {
  const scale = height / DESIGN_HEIGHT
  return { left: (width - DESIGN_WIDTH * scale) / 2, width: DESIGN_WIDTH * scale, scale }
}
