import { ChevronLeft, ChevronRight, FileText, Smile, SquarePlay, Star } from 'lucide-react'
import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { SoundIcon, TransitionIcon } from '../../ui/kit/own-icons'
import { AnimatedTabPanels } from '../../ui/media/animated-tab-panels'
import './resource-tabs.css'

export const RESOURCE_TABS = [
  { id: 'material', labelKey: 'mixEdit.resourceTab.material', Icon: SquarePlay },
  { id: 'script', labelKey: 'mixEdit.resourceTab.script', Icon: FileText },
  { id: 'audio', labelKey: 'mixEdit.resourceTab.audio', Icon: SoundIcon },
  { id: 'sticker', labelKey: 'mixEdit.resourceTab.sticker', Icon: Smile },
  { id: 'transition', labelKey: 'mixEdit.resourceTab.transition', Icon: TransitionIcon },
  { id: 'effect', labelKey: 'mixEdit.resourceTab.effect', Icon: Star },
] as const
export type ResourceTabId = (typeof RESOURCE_TABS)[number]['id']

/** The left arrow appears as soon as the tabs move, and takes this much of their width. */
const ARROW_ROOM = 24

export interface ResourceTabsProps {
  active: string
  onChange: (id: ResourceTabId) => void
  style?: CSSProperties
  className?: string
}

/** The tabs of the editor's left card. Where they don't fit, arrows move them. */
export function ResourceTabs({ active, onChange, style, className }: ResourceTabsProps) {
  const { t } = useI18n()
  const viewport = useRef<HTMLDivElement>(null)
  const [more, setMore] = useState({ left: false, right: false })

  useLayoutEffect(() => {
    const element = viewport.current
    if (!element) return
    const measure = () => {
      const { scrollLeft, scrollWidth, clientWidth } = element
      const left = scrollLeft > 1
      const right = scrollLeft < Math.max(0, scrollWidth - clientWidth) - 1
      setMore((now) => (now.left === left && now.right === right ? now : { left, right }))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    element.addEventListener('scroll', measure, { passive: true })
    return () => {
      observer.disconnect()
      element.removeEventListener('scroll', measure)
    }
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another tab comes into view
  useEffect(() => {
    const element = viewport.current
    const tab = element?.querySelector<HTMLElement>('.mix-resource-tabs__item.is-active')
    if (!element || !tab) return
    const { scrollLeft, clientWidth } = element
    const [left, right] = [tab.offsetLeft, tab.offsetLeft + tab.offsetWidth]
    if (left < scrollLeft + 4) element.scrollTo({ left: Math.max(0, left - 8), behavior: 'smooth' })
    else if (right > scrollLeft + clientWidth - 4) {
      const room = scrollLeft > 1 ? 0 : ARROW_ROOM
      element.scrollTo({ left: right - clientWidth + 8 + room, behavior: 'smooth' })
    }
  }, [active])

  const move = (direction: 1 | -1) => {
    const width = viewport.current?.clientWidth ?? 0
    viewport.current?.scrollBy({ left: direction * Math.max(100, Math.floor(width / 2)), behavior: 'smooth' })
  }
  return (
    <nav
      className={classNames('mix-resource-tabs', (more.left || more.right) && 'has-overflow', className)}
      style={style}
      aria-label={t('mixEdit.tabs.resourceAria')}
      data-testid="mix-edit-resource-tabs"
    >
      {more.left && (
        <button
          type="button"
          className="mix-resource-tabs__arrow"
          aria-label={t('mixEdit.tabs.scrollLeft')}
          data-testid="mix-edit-tabs-scroll-left"
          onClick={() => move(-1)}
        >
          <ChevronLeft className="i i-14" />
        </button>
      )}
      <div ref={viewport} className="mix-resource-tabs__viewport" role="tablist">
        {RESOURCE_TABS.map(({ id, labelKey, Icon }) => (
          <button
            key={id}
            type="button"
            role="tab"
            aria-selected={id === active}
            className={classNames('mix-resource-tabs__item', id === active && 'is-active')}
            data-testid={`mix-edit-tab-${id}`}
            onClick={() => onChange(id)}
          >
            <Icon className="i" />
            {t(labelKey)}
          </button>
        ))}
      </div>
      {more.right && (
        <button
          type="button"
          className="mix-resource-tabs__arrow"
          aria-label={t('mixEdit.tabs.scrollRight')}
          data-testid="mix-edit-tabs-scroll-right"
          onClick={() => move(1)}
        >
          <ChevronRight className="i i-14" />
        </button>
      )}
    </nav>
  )
}

const PANES = RESOURCE_TABS.map(({ id }) => ({ value: id }))

export interface ResourceTabPanelsProps {
  active: string
  style?: CSSProperties
  className?: string
  children: (id: ResourceTabId) => ReactNode
}

/** One pane for each tab; all stay mounted. */
export const ResourceTabPanels = ({ active, ...rest }: ResourceTabPanelsProps) => (
  <AnimatedTabPanels
    {...rest}
    active={active as ResourceTabId}
    tabs={PANES}
    variant="mix-edit"
    data-testid="mix-edit-tab-panels"
  />
)
