import {
  isMixPreviewTab,
  KEEP_ALIVE_KINDS,
  pageKindOf,
  taskIdOfEasyMixTab,
  taskIdOfMixEditTab,
  taskIdOfProMixTab,
} from '../shell/page-model'
import type { PageTab } from '../shell/title-bar/page-tabs'
import type { DesignScale } from '../ui/design-scale'
import { KeptPage } from './kept-page'
import type { Navigation, ShellState } from './navigation'
import { HomePageHost } from './page-hosts/home-page-host'
import { MixEditPageHost } from './page-hosts/mix-edit-page-host'
import { MixPrepPageHost } from './page-hosts/mix-prep-page-host'
import { MixPreviewPageHost } from './page-hosts/mix-preview-page-host'
import { PassingPage } from './passing-page'
import type { PageActions } from './use-page-actions'

interface Surroundings {
  state: ShellState
  designScale: DesignScale
  actions: PageActions
}

interface OpenPagesProps extends Surroundings {
  navigation: Navigation
  navCollapsed: boolean
  pageTabs: PageTab[]
}

const isKeptAlive = (key: string) =>
  isMixPreviewTab(key) || (KEEP_ALIVE_KINDS as readonly string[]).includes(pageKindOf(key))

/** Every page that is open: the one on screen, and the others at rest. */
export function OpenPages({ navigation, navCollapsed, pageTabs, ...around }: OpenPagesProps) {
  const { state, designScale, actions } = around
  const { current, tabs } = state
  return (
    <>
      <KeptPage kind="home" shown={current === 'home'}>
        <HomePageHost
          initialRoute="home"
          navCollapsed={navCollapsed}
          pageTabs={pageTabs}
          designScale={designScale}
          actionsRef={actions.homeActions}
        />
      </KeptPage>
      {/* In an order that dragging tabs does not change: an element that is moved loses its place and its playback. */}
      {tabs
        .filter(isKeptAlive)
        .toSorted()
        .map((key) => (
          <KeptPage key={key} kind={pageKindOf(key)} shown={key === current}>
            <TabbedPage tabKey={key} {...around} />
          </KeptPage>
        ))}
      {(current === 'ai-editor' || current === 'easy-mix-preview') && (
        <PassingPage key={current} page={current} navigation={navigation} designScale={designScale} />
      )}
    </>
  )
}

function TabbedPage({ tabKey, state, designScale, actions }: Surroundings & { tabKey: string }) {
  const { previews, canvasRatio, initialPanels, materialFocus } = state
  const shared = { tabKey, designScale }
  const preview = previews.find(({ key }) => key === tabKey)
  if (preview)
    return (
      <MixPreviewPageHost
        tab={preview}
        initialExportRatio={canvasRatio}
        designScale={designScale}
        actionsRef={actions.mixPreviewActions}
      />
    )
  const kind = pageKindOf(tabKey)
  if (kind === 'mix-edit') {
    const taskId = taskIdOfMixEditTab(tabKey) || undefined
    return (
      <MixEditPageHost
        {...shared}
        taskId={taskId}
        initialTab={taskId ? initialPanels[taskId] : undefined}
        materialFocusRequest={materialFocus?.key === tabKey ? materialFocus : undefined}
        previewCanvasRatio={canvasRatio}
        actionsRef={actions.mixEditActions}
      />
    )
  }
  const prepares = kind === 'pro-mix'
  return (
    <MixPrepPageHost
      {...shared}
      taskId={(prepares ? taskIdOfProMixTab(tabKey) : taskIdOfEasyMixTab(tabKey)) || undefined}
      layout={prepares ? 'pro-prep' : 'wizard'}
      initialWizardStep={prepares ? undefined : 1}
      actionsRef={actions.mixPrepActions}
    />
  )
}
