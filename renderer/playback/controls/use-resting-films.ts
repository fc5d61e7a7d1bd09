import { type RefObject, useEffect } from 'react'
import type { Bridge } from '../../../bridge/objects'

const REST_MS = 60_000

/** Answers how to take them back. */
function letFilmsGo(page: HTMLElement): () => void {
  const films = [...page.querySelectorAll('video')].flatMap((video) => {
    const address = video.getAttribute('src')
    // A stream that is put together in the page can't be opened again.
    return address && !address.startsWith('blob:') ? { video, address, seconds: video.currentTime } : []
  })
  for (const { video } of films) {
    video.removeAttribute('src')
    video.load()
  }
  return () => {
    for (const { video, address, seconds } of films) {
      // Gone with its page, or given another film meanwhile.
      if (!video.isConnected || video.hasAttribute('src')) continue
      const goBack = () => {
        // Whoever plays it may want another place by now, and has gone there already.
        if (video.currentTime === 0) video.currentTime = seconds
      }
      if (seconds > 0) video.addEventListener('loadedmetadata', goBack, { once: true })
      video.src = address
    }
  }
}

/**
 * An open film takes some 18 MB: a page that has been hidden for a minute does without, until it is shown again. Its
 * decoded pictures take more than that.
 */
export function useRestingFilms(page: RefObject<HTMLElement | null>, isShown: boolean): void {
  useEffect(() => {
    if (isShown) return
    let takeBack: (() => void) | undefined
    const rest = window.setTimeout(() => {
      takeBack = page.current ? letFilmsGo(page.current) : undefined
      ;(window as Partial<Bridge>).api?.spareMemory?.()
    }, REST_MS)
    return () => {
      clearTimeout(rest)
      takeBack?.()
    }
  }, [page, isShown])
}
