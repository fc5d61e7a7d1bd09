import { useEffect, useState } from 'react'

const aspects = new Map<string, number>()

/** Width divided by height; 1 until the picture is known. */
export function useImageAspect(url: string): number {
  const [, redraw] = useState(0)
  useEffect(() => {
    if (!url || aspects.has(url)) return
    const image = new Image()
    image.onload = () => {
      aspects.set(url, image.naturalWidth / Math.max(1, image.naturalHeight) || 1)
      redraw((count) => count + 1)
    }
    image.src = url
    return () => {
      image.onload = null
    }
  }, [url])
  return aspects.get(url) ?? 1
}
