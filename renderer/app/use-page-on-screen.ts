import { useEffect, useLayoutEffect, useRef } from 'react'
import { setActivePage } from '../shell/active-page'
import { MIX_EDIT_REFRESH_EVENT } from '../shell/page-events'
import { focusChosenTab } from '../shell/title-bar/tab-focus'
import { setActiveOverlayPage } from '../ui/kit/page-overlay'
import { requestHomeWorksRefresh } from '../workbench/home-works-refresh'

/** Tells everybody which page is on screen, and the page itself when it is shown again. */
export function usePageOnScreen(key: string) {
  useLayoutEffect(() => {
    setActivePage(key)
    setActiveOverlayPage(key)
  }, [key])
  useLayoutEffect(
    () => () => {
      setActivePage(null)
      setActiveOverlayPage(null)
    },
    [],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each page that comes
  useEffect(focusChosenTab, [key])

  const seen = useRef({ last: '', home: false, editor: false })
  useEffect(() => {
    const { current } = seen
    if (current.last === key) return
    current.last = key
    if (key === 'home') {
      if (current.home) requestHomeWorksRefresh()
      current.home = true
    } else if (key.startsWith('mix-edit')) {
      if (current.editor) window.dispatchEvent(new CustomEvent(MIX_EDIT_REFRESH_EVENT, { detail: key }))
      current.editor = true
    }
  }, [key])
}
