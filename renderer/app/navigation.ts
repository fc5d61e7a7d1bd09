import { DEFAULT_ASPECT_PRESET } from '../../common/export-settings'
import type { MixProject } from '../../common/records/mix-project'
import type { MaterialFocusRequest } from '../shell/material-focus'
import { type RenamedTask, WORKBENCH_NAVIGATE_EVENT } from '../shell/page-events'
import {
  easyMixTabKey,
  hasPageTitle,
  isEasyMixTab,
  isMixPreviewTab,
  isTabKey,
  mixEditTabKey,
  normalizePageKey,
  pageKindOf,
  proMixTabKey,
  readStartLocation,
  SCRIPT_CHAT_STORAGE_PREFIX,
  taskIdOfProMixTab,
} from '../shell/page-model'
import { type PreviewTab, withHandedOver, withLatestProject, withReplaced } from '../shell/preview-tab'
import type { TitleBarRegistry } from '../shell/title-bar/handlers'
import type { MixEditSaveStatus } from '../shell/title-bar/mix-edit-header-bar'
import { Store } from '../ui/store'

/** Two clicks in a row must not open two editors. */
export const MIX_EDIT_TAB_OPEN_GAP_MS = 600

export interface OpenOptions {
  replace?: boolean
}
export interface OpenEditorOptions extends OpenOptions {
  /** The resource panel on which the editor starts. */
  initialTab?: string
}

type ByKey = Readonly<Record<string, string>>

export interface ShellState {
  /** Page key or tab key of what shows. */
  current: string
  /** Keys of the tabs after the home tab. */
  tabs: readonly string[]
  previews: readonly PreviewTab[]
  /** The names that pages gave their tabs. */
  titles: ByKey
  saveStatuses: Readonly<Record<string, MixEditSaveStatus | undefined>>
  /** By task id. */
  initialPanels: ByKey
  canvasRatio: string
  materialFocus?: MaterialFocusRequest
}

const NOTHING_OPEN: ShellState = {
  current: 'home',
  tabs: [],
  previews: [],
  titles: {},
  saveStatuses: {},
  initialPanels: {},
  canvasRatio: DEFAULT_ASPECT_PRESET,
}

/** Nobody gets to the login page but by logging out. */
function toPageOrTab(key: string): string {
  if (isTabKey(key)) return key
  const page = normalizePageKey(key)
  return page === 'login' ? 'home' : page
}

function without<Value>(record: Readonly<Record<string, Value>>, key: string) {
  const { [key]: _left, ...rest } = record
  return rest
}

/** What is open in the window of somebody logged in, and the rules for moving between it. */
export class Navigation extends Store<ShellState> {
  #homeRoute = 'home'
  #routeWhenLeft = 'home'
  #editorOpenedAt = Number.NEGATIVE_INFINITY
  #focusRequests = 0

  constructor(private readonly titleBar: Pick<TitleBarRegistry, 'handlers'>) {
    super(NOTHING_OPEN)
    if (readStartLocation() === 'ai-editor') this.#show('ai-editor')
  }

  #remember(field: 'titles' | 'initialPanels', key: string | number, value: string) {
    if (this.state[field][key] !== value) this.set({ [field]: { ...this.state[field], [key]: value } })
  }

  /** Shows a page, and gives it a tab when its kind has one. */
  #show(key: string, changes?: Partial<ShellState>) {
    const { current, tabs } = this.state
    if (current === 'home') this.#routeWhenLeft = this.#homeRoute
    const hasTab = hasPageTitle(pageKindOf(key))
    this.set({ ...changes, current: key, tabs: hasTab && !tabs.includes(key) ? [...tabs, key] : tabs })
  }

  /** Without a task, a preview or a wizard means the last one that is open. */
  navigateTo(key: string) {
    const { tabs, previews } = this.state
    if (key === 'mix-preview') this.#show(previews.at(-1)?.key ?? 'home')
    else if (key === 'easy-mix') this.#show(tabs.findLast(isEasyMixTab) ?? 'home')
    else this.#show(toPageOrTab(key))
  }

  /** Shows exactly this page. The workbench returns to the route on which it was left. */
  navigateReplace(key: string) {
    const target = toPageOrTab(key)
    this.#show(target)
    if (target === 'home')
      window.dispatchEvent(new CustomEvent(WORKBENCH_NAVIGATE_EVENT, { detail: this.#routeWhenLeft }))
  }

  goHome() {
    this.#show('home')
  }

  #open(key: string, { replace }: OpenOptions = {}) {
    if (replace) this.navigateReplace(key)
    else this.navigateTo(key)
  }

  /** Without a task, the editor takes the workbench's active one. */
  openMixEditTab(taskId?: number | null, options: OpenEditorOptions = {}) {
    if (!taskId || taskId < 0) return this.navigateTo('mix-edit')
    if (options.initialTab) this.#remember('initialPanels', taskId, options.initialTab)
    const key = mixEditTabKey(taskId)
    if (!this.state.tabs.includes(key)) {
      const now = performance.now()
      if (now - this.#editorOpenedAt < MIX_EDIT_TAB_OPEN_GAP_MS) return
      this.#editorOpenedAt = now
    }
    this.#open(key, options)
  }

  openProMixTab(taskId?: number | null, options?: OpenOptions) {
    if (taskId && taskId > 0) this.#open(proMixTabKey(taskId), options)
  }

  openEasyMixTab(taskId?: number | null, options?: OpenOptions) {
    if (taskId && taskId > 0) this.#open(easyMixTabKey(taskId), options)
    else this.navigateTo('easy-mix')
  }

  /** Home, unless the wizard on screen has something to settle first. */
  leaveForHome() {
    const { onHome } = this.titleBar.handlers
    const kind = pageKindOf(this.state.current)
    if (onHome && (kind === 'easy-mix' || kind === 'easy-mix-preview')) onHome()
    else this.goHome()
  }

  selectPageTab(key: string) {
    const target = toPageOrTab(key)
    if (target === this.state.current) return
    if (target === 'home') return this.leaveForHome()
    const { onBack } = this.titleBar.handlers
    if (onBack) Promise.resolve().then(onBack).catch(console.error)
    this.#show(target)
  }

  /** The page goes with its tab, and with everything that it told the shell. */
  closePageTab(key: string) {
    const closed = toPageOrTab(key)
    const { current, tabs, previews, titles, saveStatuses, materialFocus } = this.state
    const remaining = tabs.filter((tab) => tab !== closed)
    const task = taskIdOfProMixTab(closed)
    if (task) sessionStorage.removeItem(`${SCRIPT_CHAT_STORAGE_PREFIX}${task}`)
    this.set({
      tabs: remaining,
      previews: isMixPreviewTab(closed) ? previews.filter((tab) => tab.key !== closed) : previews,
      titles: without(titles, closed),
      saveStatuses: without(saveStatuses, closed),
      materialFocus: materialFocus?.key === closed ? undefined : materialFocus,
      current: closed === current ? (remaining.at(-1) ?? 'home') : current,
    })
  }

  /** The index counts the tabs after the home tab. */
  reorderPageTabs(key: string, index: number) {
    const { tabs } = this.state
    const from = tabs.indexOf(key)
    const others = tabs.toSpliced(from, 1)
    const to = Math.min(Math.max(index, 0), others.length)
    if (from >= 0 && to !== from) this.set({ tabs: others.toSpliced(to, 0, key) })
  }

  /** A project sent to preview from the editor. */
  showHandedOver(record: PreviewTab) {
    this.#show(record.key, { previews: withHandedOver(this.state.previews, record) })
  }

  /** A saved task, as it was left. */
  showSavedPreview(record: PreviewTab) {
    this.#show(record.key, { previews: withReplaced(this.state.previews, record) })
  }

  refreshPreviewProject(project: MixProject) {
    const previews = withLatestProject(this.state.previews, project)
    if (previews !== this.state.previews) this.set({ previews })
  }

  editMaterial(taskId: number | null, material: Omit<MaterialFocusRequest, 'key' | 'requestId'>) {
    const { storyboardClipId, materialId, mediaUrl } = material
    const key = taskId && taskId > 0 ? mixEditTabKey(taskId) : 'mix-edit'
    this.set({
      materialFocus: { key, requestId: ++this.#focusRequests, storyboardClipId, materialId, mediaUrl },
    })
    this.openMixEditTab(taskId)
  }

  setTitle = (key: string, title: string) => this.#remember('titles', key, title)
  /** A task may be open in several editors and previews. */
  renameTask({ taskId, title }: RenamedTask) {
    for (const key of [proMixTabKey(taskId), easyMixTabKey(taskId), mixEditTabKey(taskId)])
      if (this.state.tabs.includes(key)) this.setTitle(key, title)
    const isNamed = (tab: PreviewTab) => tab.remixTaskId !== taskId || tab.title === title
    const { previews } = this.state
    if (!previews.every(isNamed))
      this.set({ previews: previews.map((tab) => (isNamed(tab) ? tab : { ...tab, title })) })
  }
  /** Told after every change of a timeline, mostly the same. */
  setSaveStatus(key: string, status: MixEditSaveStatus | undefined) {
    const { saveStatuses } = this.state
    const known = saveStatuses[key]
    if (known?.state !== status?.state || known?.text !== status?.text)
      this.set({ saveStatuses: { ...saveStatuses, [key]: status } })
  }

  setCanvasRatio(canvasRatio: string) {
    if (canvasRatio !== this.state.canvasRatio) this.set({ canvasRatio })
  }

  forgetInitialPanel(taskId: number) {
    if (taskId in this.state.initialPanels)
      this.set({ initialPanels: without(this.state.initialPanels, String(taskId)) })
  }

  /** Told by the workbench whenever it changes its route. Nothing shows it, so nothing is drawn. */
  rememberHomeRoute(route: string) {
    this.#homeRoute = route
  }
}
