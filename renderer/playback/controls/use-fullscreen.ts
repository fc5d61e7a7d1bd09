import { type RefObject, useEffect, useState } from 'react'

export function useFullscreen(element: RefObject<HTMLElement | null>) {
  const [isFullscreen, setFullscreen] = useState(false)
  useEffect(() => {
    const check = () => setFullscreen(!!element.current && document.fullscreenElement === element.current)
    document.addEventListener('fullscreenchange', check)
    return () => document.removeEventListener('fullscreenchange', check)
  }, [element])
  // A browser that refuses leaves everything as it is.
  const toggleFullscreen = () => {
    const change = document.fullscreenElement ? document.exitFullscreen() : element.current?.requestFullscreen()
    change?.catch(() => {})
  }
  return { isFullscreen, toggleFullscreen }
}
