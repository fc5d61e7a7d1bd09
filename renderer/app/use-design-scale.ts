import { type RefObject, useLayoutEffect, useMemo, useState } from 'react'
import { flushSync } from 'react-dom'
import { PAGE_DESIGN_SIZES, type PageKey } from '../shell/page-model'
import type { DesignScale } from '../ui/design-scale'

const UNKNOWN = { width: 0, height: 0 }

function useSizeOf(element: RefObject<HTMLElement | null>) {
  const [size, setSize] = useState(UNKNOWN)
  useLayoutEffect(() => {
    const measured = element.current
    if (!measured) return
    const measure = () =>
      setSize((last) => {
        // A page that puts one of its elements in full screen keeps the layout it has in the window.
        if (document.fullscreenElement && last !== UNKNOWN) return last
        const { clientWidth: width, clientHeight: height } = measured
        return width === last.width && height === last.height ? last : { width, height }
      })
    // Drawn in the very frame that has the new size.
    const measureNow = () => flushSync(measure)
    measure()
    const observer = new ResizeObserver(measureNow)
    observer.observe(measured)
    document.addEventListener('fullscreenchange', measureNow)
    return () => {
      observer.disconnect()
      document.removeEventListener('fullscreenchange', measureNow)
    }
  }, [element])
  return size
}

/** A page fills what the bars above it leave of the window, across and down by factors of their own. */
export function useDesignScale(root: RefObject<HTMLElement | null>, page: PageKey, barsHeight: number): DesignScale {
  const { width, height } = useSizeOf(root)
  const design = PAGE_DESIGN_SIZES[page]
  const sx = width > 0 ? width / design.width : 1
  const sy = height > barsHeight ? (height - barsHeight) / design.height : 1
  return useMemo(() => ({ sx, sy }), [sx, sy])
}
