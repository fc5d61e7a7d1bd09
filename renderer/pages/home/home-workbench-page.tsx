import { type CSSProperties, type SetStateAction, useEffect, useState } from 'react'
import { WORKBENCH_NAVIGATE_EVENT } from '../../shell/page-events'
import { EditorPageNav } from '../../shell/title-bar/editor-page-nav'
import type { PageTab } from '../../shell/title-bar/page-tabs'
import './home-workbench-page.css'
import { LanguageSwitcher } from './language-switcher'
import { NavRail } from './rail/nav-rail'
import { RouteOutlet } from './route-outlet'
import type { WorkbenchRoute } from './routes'

export const NAV_WIDTH_EXPANDED = 216
export const NAV_WIDTH_COLLAPSED = 64

export interface HomeWorkbenchPageProps {
  /** Read once; later ones come as an event. */
  initialRoute?: WorkbenchRoute
  /** Called with the first route as well. */
  onRouteChange: (route: WorkbenchRoute) => void
  navCollapsed: boolean
  onNavCollapsedChange: (collapsed: SetStateAction<boolean>) => void
  pageTabs: PageTab[]
  onSelectPageTab: (key: string) => void
  onClosePageTab: (key: string) => void
  onReorderPageTabs: (key: string, index: number) => void
}

function useWorkbenchRoute(initialRoute: WorkbenchRoute, onRouteChange: (route: WorkbenchRoute) => void) {
  const [route, setRoute] = useState(initialRoute)
  useEffect(() => void onRouteChange(route), [route, onRouteChange])
  useEffect(() => {
    const follow = (event: Event) => {
      const { detail } = event as CustomEvent<WorkbenchRoute>
      if (detail) setRoute(detail)
    }
    window.addEventListener(WORKBENCH_NAVIGATE_EVENT, follow)
    return () => window.removeEventListener(WORKBENCH_NAVIGATE_EVENT, follow)
  }, [])
  return [route, setRoute] as const
}

export function HomeWorkbenchPage({ initialRoute = 'home', onRouteChange, ...given }: HomeWorkbenchPageProps) {
  const { navCollapsed, pageTabs, onSelectPageTab, onClosePageTab, onReorderPageTabs } = given
  const [route, setRoute] = useWorkbenchRoute(initialRoute, onRouteChange)
  const navWidth = navCollapsed ? NAV_WIDTH_COLLAPSED : NAV_WIDTH_EXPANDED
  return (
    <div
      className="workbench"
      style={{ '--wb-nav-width': `${navWidth}px` } as CSSProperties}
      data-nav-collapsed={navCollapsed}
    >
      <EditorPageNav
        onHome={() => setRoute('home')}
        tabs={pageTabs}
        onSelectTab={onSelectPageTab}
        onCloseTab={onClosePageTab}
        onReorderTabs={onReorderPageTabs}
        trailing={route === 'home' && <LanguageSwitcher />}
      />
      <NavRail route={route} collapsed={navCollapsed} onNavigate={setRoute} />
      <main className="workbench__route scroll">
        <RouteOutlet key={route} route={route} onNavigate={setRoute} />
      </main>
    </div>
  )
}
