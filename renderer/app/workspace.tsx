import { type CSSProperties, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { TITLE_BAR_HEIGHT } from '../../common/window-look'
import { useI18n } from '../i18n/locale'
import { type RenamedTask, TASK_RENAMED_EVENT } from '../shell/page-events'
import { pageKindOf } from '../shell/page-model'
import { setTitleBarTheme } from '../shell/title-bar/caption-overlay'
import { TitleBarHandlersContext, useActiveTitleBarHandlers } from '../shell/title-bar/handlers'
import { HEADER_BAR_HEIGHT } from '../shell/title-bar/mix-edit-header-bar'
import { SystemTitleBar } from '../shell/title-bar/system-title-bar'
import { classNames } from '../ui/kit/class-names'
import { useStore } from '../ui/store'
import { SAMPLE_SCRIPT_ROWS } from '../workbench/sample-script'
import { WorkbenchProvider } from '../workbench/workbench-provider'
import { mixEditPage, mixPreviewPage } from './page-hosts/page-sources'
import { ComposeOverlay } from './preview-tabs/compose-overlay'
import { useComposeOverlay } from './preview-tabs/use-compose-overlay'
import { usePreviewTabs } from './preview-tabs/use-preview-tabs'
import './app-surface.css'
import { EditorFunctions } from './editor-functions'
import { EditorHeader } from './editor-header'
import { Navigation } from './navigation'
import { OpenPages } from './open-pages'
import { buildPageTabs } from './page-tabs-list'
import { useDesignScale } from './use-design-scale'
import { useKeptWork } from './use-kept-work'
import { usePageActions } from './use-page-actions'
import { usePageOnScreen } from './use-page-on-screen'

const AHEAD_LOAD_DELAY_MS = 1200
const AHEAD_LOAD_LIMIT_MS = 2000

/** The two heaviest pages: each of those holds the page up for a moment when it arrives. */
const loadForEditing = () => Promise.allSettled([mixEditPage.load(), mixPreviewPage.load()])

function useLoadedAhead() {
  useEffect(() => {
    const timer = window.setTimeout(
      () => window.requestIdleCallback(() => void loadForEditing(), { timeout: AHEAD_LOAD_LIMIT_MS }),
      AHEAD_LOAD_DELAY_MS,
    )
    return () => window.clearTimeout(timer)
  }, [])
}

const workbenchCallbacks = (navigation: Navigation) => ({
  onNavigateToAiEditor: () => navigation.navigateTo('ai-editor'),
  onNavigateToMixEdit: (taskId: number) => navigation.openMixEditTab(taskId),
  onNavigateToEasyMix: (taskId: number, options?: { replace?: boolean }) => navigation.openEasyMixTab(taskId, options),
  onNavigateToProMix: (taskId: number, options?: { replace?: boolean }) => navigation.openProMixTab(taskId, options),
  onNavigateReplace: (key: string) => navigation.navigateReplace(key),
})

/** The window of somebody logged in. It begins anew with every login. */
export function Workspace() {
  const { t } = useI18n()
  const titleBar = useContext(TitleBarHandlersContext)
  const { hideTitleBar = false } = useActiveTitleBarHandlers()
  const [navigation] = useState(() => new Navigation(titleBar))
  const [editors] = useState(() => new EditorFunctions())
  const [navCollapsed, setNavCollapsed] = useState(false)
  const state = useStore(navigation, (shown) => shown)
  const { current, tabs, titles, previews } = state

  const kind = pageKindOf(current)
  const hasTitleBar = kind !== 'home' && !hideTitleBar
  const hasHeaderBar = hasTitleBar && kind === 'mix-edit'
  const frame = useRef<HTMLDivElement>(null)
  const barsHeight = (hasTitleBar ? TITLE_BAR_HEIGHT : 0) + (hasHeaderBar ? HEADER_BAR_HEIGHT : 0)
  const designScale = useDesignScale(frame, kind, barsHeight)
  usePageOnScreen(current)
  useLoadedAhead()
  useKeptWork()
  useEffect(() => {
    const rename = (event: Event) => navigation.renameTask((event as CustomEvent<RenamedTask>).detail)
    window.addEventListener(TASK_RENAMED_EVENT, rename)
    return () => window.removeEventListener(TASK_RENAMED_EVENT, rename)
  }, [navigation])
  useEffect(() => {
    if (!hasTitleBar) setTitleBarTheme('light')
  }, [hasTitleBar])

  const { composing, covering, actions: compose } = useComposeOverlay(current)
  const { openBatchPreviewTab } = usePreviewTabs(navigation, compose)
  const closeTab = (key: string) => {
    navigation.closePageTab(key)
    editors.forget(key)
    compose.tabClosed(key)
  }
  const actions = usePageActions({ navigation, editors, compose, openBatchPreviewTab, closeTab, setNavCollapsed })
  const pageTabs = useMemo(
    () => buildPageTabs(current, { tabs, titles, previews }, t),
    [current, tabs, titles, previews, t],
  )
  return (
    <div
      ref={frame}
      className={classNames('app-surface', (kind === 'mix-edit' || kind === 'mix-preview') && `app-surface--${kind}`)}
      // Where the editor's loading overlay begins, which covers the window.
      style={{ '--mix-edit-page-loading-top': `${hasTitleBar ? TITLE_BAR_HEIGHT : 0}px` } as CSSProperties}
    >
      {hasTitleBar && (
        <SystemTitleBar
          page={kind}
          tabs={pageTabs}
          onHome={() => navigation.leaveForHome()}
          onSelectTab={(key) => navigation.selectPageTab(key)}
          onCloseTab={closeTab}
          onReorderTabs={(key, index) => navigation.reorderPageTabs(key, index)}
        />
      )}
      {hasHeaderBar && <EditorHeader {...{ state, navigation, editors }} />}
      <main className="app-surface__page">
        <WorkbenchProvider {...workbenchCallbacks(navigation)} initialRows={SAMPLE_SCRIPT_ROWS}>
          <div className="app-surface__host" data-page-host="">
            <OpenPages {...{ state, navigation, navCollapsed, pageTabs, designScale, actions }} />
          </div>
        </WorkbenchProvider>
        <ComposeOverlay composing={composing} covering={covering} onTarget={composing.tabKey === current} />
      </main>
    </div>
  )
}
