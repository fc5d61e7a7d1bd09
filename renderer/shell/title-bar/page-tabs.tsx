import { X } from 'lucide-react'
import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { scrollAcross } from '../../ui/kit/scroll-across'
import './page-tabs.css'
import { followTabDrag, HOME_TAB_KEY } from './tab-drag'
import { noteTabChoice } from './tab-focus'

export interface PageTab {
  /** Page key or tab key. */
  key: string
  label: string
  active: boolean
  closable?: boolean
  icon?: ReactNode
}

export interface PageTabsProps {
  tabs: PageTab[]
  onSelectTab: (key: string) => void
  onCloseTab?: (key: string) => void
  /** Called while the tab is dragged. The index counts the tabs after the home tab. */
  onReorderTabs?: (key: string, index: number) => void
  ariaLabel?: string
}

/** With only home open there is nothing to choose from. */
export function PageTabs(props: PageTabsProps) {
  return props.tabs.some(({ key }) => key !== HOME_TAB_KEY) ? <TabStrip {...props} /> : null
}

function TabStrip({ tabs, onSelectTab, onCloseTab, onReorderTabs, ariaLabel }: PageTabsProps) {
  const bar = useRef<HTMLElement>(null)
  const strip = useRef<HTMLDivElement>(null)
  const endDrag = useRef<() => void>(undefined)
  const [dragged, setDragged] = useState<string | null>(null)
  const movable = onReorderTabs && tabs.filter(({ key }) => key !== HOME_TAB_KEY).length > 1
  const activeKey = tabs.find(({ active }) => active)?.key

  useEffect(() => () => endDrag.current?.(), [])
  useEffect(() => {
    const open = strip.current
    if (!open || !activeKey) return
    const tab = open.querySelector(`[data-tab-key="${CSS.escape(activeKey)}"]`)
    // Now, and when the window gets too narrow for it.
    const width = new ResizeObserver(() => tab?.scrollIntoView({ block: 'nearest', inline: 'nearest' }))
    width.observe(open)
    return () => width.disconnect()
  }, [activeKey])

  const justClosed = useRef(false)
  const close = (key: string) => {
    justClosed.current = true
    onCloseTab?.(key)
  }
  // The cross that had the focus is gone with its tab.
  // biome-ignore lint/correctness/useExhaustiveDependencies: looked at whenever the tabs have changed
  useEffect(() => {
    if (!justClosed.current) return
    justClosed.current = false
    if (document.activeElement === document.body) bar.current?.querySelector<HTMLElement>('[aria-current]')?.focus()
  }, [tabs])

  const press = (event: PointerEvent<HTMLElement>, key: string) => {
    if (!movable || event.button !== 0 || !strip.current) return
    endDrag.current?.()
    endDrag.current = followTabDrag(event.nativeEvent, {
      key,
      tab: event.currentTarget,
      strip: strip.current,
      onStart: () => setDragged(key),
      onReorder: onReorderTabs,
      onEnd: () => setDragged(null),
    })
  }
  const draw = (tab: PageTab) => (
    <Tab
      key={tab.key}
      tab={tab}
      movable={Boolean(movable) && tab.key !== HOME_TAB_KEY}
      dragged={tab.key === dragged}
      onPress={press}
      onSelect={onSelectTab}
      onClose={onCloseTab && close}
    />
  )
  return (
    <nav ref={bar} className="page-tabs" aria-label={ariaLabel} data-testid="editor-page-nav-tabs">
      {tabs.filter(({ key }) => key === HOME_TAB_KEY).map(draw)}
      <div ref={strip} className="page-tabs__open" onWheel={scrollAcross}>
        {tabs.filter(({ key }) => key !== HOME_TAB_KEY).map(draw)}
      </div>
    </nav>
  )
}

interface TabProps {
  tab: PageTab
  movable: boolean
  dragged: boolean
  onPress: (event: PointerEvent<HTMLElement>, key: string) => void
  onSelect: (key: string) => void
  onClose?: (key: string) => void
}

function Tab({ tab, movable, dragged, onPress, onSelect, onClose }: TabProps) {
  const { t } = useI18n()
  const { key, label, active, closable = true, icon } = tab
  return (
    <div
      className={classNames('page-tab', active && 'is-active', movable && 'is-movable', dragged && 'is-dragged')}
      title={label}
      data-tab-key={key}
      data-testid={`editor-page-nav-tab-${key}`}
      onPointerDown={movable ? (event) => onPress(event, key) : undefined}
    >
      <button
        type="button"
        className="page-tab__name"
        aria-current={active ? 'page' : undefined}
        onClick={({ detail }) => {
          noteTabChoice(detail === 0)
          onSelect(key)
        }}
      >
        {icon}
        <TabLabel label={label} />
      </button>
      {onClose && closable && (
        <button
          type="button"
          className="ib page-tab__close"
          aria-label={t('common.closePage', { name: label })}
          title={t('common.close')}
          data-testid={`editor-page-nav-tab-close-${key}`}
          onPointerDown={(event) => event.stopPropagation()}
          onClick={() => onClose(key)}
        >
          <X className="i i-12" />
        </button>
      )}
    </div>
  )
}

/** The kind of page, and the name that tells it from others. When room is short the kind goes first. */
function TabLabel({ label }: { label: string }) {
  const [kind, name] = label.split(/(?<= · )(.*)/s)
  return (
    <span className="page-tab__label">
      <span>{kind}</span>
      {name && <span>{name}</span>}
    </span>
  )
}
