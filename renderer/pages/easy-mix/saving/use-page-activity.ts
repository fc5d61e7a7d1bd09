import { type RefObject, useEffect } from 'react'
import { isActivePage, subscribeActivePage } from '../../../shell/active-page'
import { ensureOverlayRoot } from '../../../ui/kit/page-overlay'
import { useLatest } from '../../../ui/use-latest'

export interface PageActivityHandlers {
  onHide: () => void
  /** Only after the page was on screen before. */
  onShowAgain: () => void
}

function pauseMedia(root: ParentNode | null): void {
  for (const media of root?.querySelectorAll<HTMLMediaElement>('video, audio') ?? []) if (!media.paused) media.pause()
}

/** A hidden page stays mounted: its media are paused, and what others change meanwhile is read when it shows again. */
export function usePageActivity(
  pageKey: string,
  page: RefObject<HTMLElement | null>,
  handlers: PageActivityHandlers,
): void {
  const latest = useLatest(handlers)
  useEffect(() => {
    let wasShown = false
    let isShown = false
    const follow = () => {
      const shows = isActivePage(pageKey)
      if (shows && !isShown && wasShown) latest.current.onShowAgain()
      if (!shows) {
        pauseMedia(page.current)
        pauseMedia(ensureOverlayRoot(pageKey))
        if (isShown) latest.current.onHide()
      }
      wasShown ||= shows
      isShown = shows
    }
    follow()
    return subscribeActivePage(follow)
  }, [pageKey, page, latest])
}
