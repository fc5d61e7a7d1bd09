/*
 * Draws the home page within its page scope and carries its calls back to the shell. Data goes
 * down as plain props, while calls go up through actionsRef, which is read at the moment of the
 * call. Since memo compares props one by one, a new route, tab list, scale or collapsed state
 * draws the host again, but new content of the ref does not.
 */
import { memo, type RefObject, type SetStateAction, useMemo } from 'react'
import { FetchedPage } from '../../shell/fetched-page'
import type { PageTab } from '../../shell/title-bar/page-tabs'
import type { DesignScale } from '../../ui/design-scale'
import { PageScope } from './page-scope'
import { homeWorkbenchPage } from './page-sources'

export interface HomeActions {
  onRouteChange: (route: string) => void
  onNavCollapsedChange: (collapsed: SetStateAction<boolean>) => void
  onSelectPageTab: (key: string) => void
  onClosePageTab: (key: string) => void
  onReorderPageTabs: (key: string, index: number) => void
}

export interface HomePageHostProps {
  initialRoute: string
  navCollapsed: boolean
  pageTabs: PageTab[]
  designScale: DesignScale
  /** Read when the page calls, so that the shell's actions may change without drawing the page again. */
  actionsRef: RefObject<HomeActions>
}

export const HomePageHost = memo(function HomePageHost({ designScale, actionsRef, ...given }: HomePageHostProps) {
  // The wrappers stay the same functions as long as the ref object does. Handing on
  // actionsRef.current.onRouteChange itself would tie the page to the action that was current when
  // the memo ran.
  const callbacks = useMemo<HomeActions>(
    () => ({
      onRouteChange: (route) => actionsRef.current.onRouteChange(route),
      onNavCollapsedChange: (collapsed) => actionsRef.current.onNavCollapsedChange(collapsed),
      onSelectPageTab: (key) => actionsRef.current.onSelectPageTab(key),
      onClosePageTab: (key) => actionsRef.current.onClosePageTab(key),
      onReorderPageTabs: (key, index) => actionsRef.current.onReorderPageTabs(key, index),
    }),
    [actionsRef],
  )
  return (
    <PageScope page="home" scale={designScale}>
      <FetchedPage source={homeWorkbenchPage} props={{ ...given, ...callbacks }} />
    </PageScope>
  )
})
