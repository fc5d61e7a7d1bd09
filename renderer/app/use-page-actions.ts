/*
 * Translates the calls of the pages into what the shell's parts do. It gathers one set of actions
 * for each kind of page and returns each as a ref from useLatest, in the shape the page hosts take
 * as actionsRef. Most calls end in navigation; functions an editor offers go to the editor
 * registry, and progress of a preview goes to the compose overlay.
 */
import type { Dispatch, SetStateAction } from 'react'
import type { MixEditActions } from '../pages/mix-edit/mix-edit-actions'
import { useLatest } from '../ui/use-latest'
import type { EditorFunctions } from './editor-functions'
import type { Navigation } from './navigation'
import type { HomeActions } from './page-hosts/home-page-host'
import type { MixPrepActions } from './page-hosts/mix-prep-page-host'
import type { MixPreviewActions } from './page-hosts/mix-preview-page-host'
import type { ComposeActions } from './preview-tabs/use-compose-overlay'

export interface ShellParts {
  navigation: Navigation
  editors: EditorFunctions
  compose: ComposeActions
  openBatchPreviewTab: MixEditActions['onBatchMixPreview']
  closeTab: (key: string) => void
  setNavCollapsed: Dispatch<SetStateAction<boolean>>
}

export type PageActions = ReturnType<typeof usePageActions>

/** What the shell does when a page calls. */
export function usePageActions(parts: ShellParts) {
  const { navigation, editors, compose, openBatchPreviewTab, closeTab, setNavCollapsed } = parts
  // Takes no arguments, so the tab key and layout that the preparation host passes along are
  // dropped here.
  const goHome = () => navigation.goHome()
  const homeActions = useLatest<HomeActions>({
    onRouteChange: (route) => navigation.rememberHomeRoute(route),
    onNavCollapsedChange: setNavCollapsed,
    onSelectPageTab: (key) => navigation.selectPageTab(key),
    onClosePageTab: closeTab,
    onReorderPageTabs: (key, index) => navigation.reorderPageTabs(key, index),
  })
  const mixPrepActions = useLatest<MixPrepActions>({
    onNavigateHome: goHome,
    onNavigateTrackEdit: (taskId, layout) =>
      navigation.openMixEditTab(taskId, layout === 'pro-prep' ? { initialTab: 'script' } : {}),
    onRegisterProjectTitle: (tabKey, title) => navigation.setTitle(tabKey, title),
  })
  const mixEditActions = useLatest<MixEditActions>({
    // Without a task id, or with 0, there is no remembered panel to look for.
    onInitialTabConsumed: (taskId) => taskId && navigation.forgetInitialPanel(taskId),
    onGoHome: goHome,
    onNavigate: (key) => navigation.navigateTo(key),
    // Export, shortcuts and title commit are registered in separate calls under the same tab key,
    // each with one function.
    onRegisterExport: (tabKey, openExport) => editors.register(tabKey, { openExport }),
    onRegisterSaveStatus: (tabKey, status) => navigation.setSaveStatus(tabKey, status),
    onRegisterOpenShortcuts: (tabKey, openShortcuts) => editors.register(tabKey, { openShortcuts }),
    onRegisterProjectTitle: (tabKey, title) => navigation.setTitle(tabKey, title),
    onRegisterTitleCommit: (tabKey, commitTitle) => editors.register(tabKey, { commitTitle }),
    onBatchMixPreview: openBatchPreviewTab,
    onProjectSnapshotChange: (project) => navigation.refreshPreviewProject(project),
    onPreviewCanvasRatioChange: (ratio) => navigation.setCanvasRatio(ratio),
  })
  const mixPreviewActions = useLatest<MixPreviewActions>({
    onVoiceDubbingProgress: compose.dubbingProgress,
    onVariantsReady: compose.variantsReady,
    onGoHome: goHome,
    // The first argument is the preview's tab. The key mix-edit means the editor of that tab's own
    // task, while other keys go to the general navigation.
    onNavigate: ({ remixTaskId }, key) =>
      key === 'mix-edit' ? navigation.openMixEditTab(remixTaskId) : navigation.navigateTo(key),
    onEditMaterial: ({ remixTaskId }, request) => navigation.editMaterial(remixTaskId, request),
  })
  return { homeActions, mixPrepActions, mixEditActions, mixPreviewActions }
}
