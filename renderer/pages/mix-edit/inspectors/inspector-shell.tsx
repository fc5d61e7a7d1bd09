import type { KeyboardEvent, ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { EmptyState } from '../../../ui/kit/states'
import { Segmented, TabBar } from '../../../ui/kit/tabs'
import { AnimatedTabPanels } from '../../../ui/media/animated-tab-panels'
import { INSPECTOR_TABS, type InspectorTab, TEXT_SUB_TABS, type TextSubTab } from './inspector-tabs'
import './inspector-shell.css'

export interface InspectorShellProps {
  primaryTab?: InspectorTab
  onPrimaryTabChange?: (tab: InspectorTab) => void
  textSubTab?: TextSubTab
  /** Without it there is no row of sub-tabs. */
  onTextSubTabChange?: (tab: TextSubTab) => void
  showPrimaryTabs?: boolean
  /** The tabs that are offered; all by default. */
  primaryTabs?: readonly InspectorTab[]
  showTextSubTabs?: boolean
  /** Panels of all tabs stay mounted. */
  renderPrimaryPanel?: (tab: InspectorTab) => ReactNode
  /** Shown where there are no panels. */
  children?: ReactNode
  footer?: ReactNode
}

const SLIDER_KEYS = /^(Arrow|Page|Home$|End$)/

/** A focused slider moves by keys that would otherwise move the playhead. */
function keepSliderKeys(event: KeyboardEvent): void {
  const isSlider = event.target instanceof HTMLInputElement && event.target.type === 'range'
  if (isSlider && SLIDER_KEYS.test(event.key)) event.stopPropagation()
}

/** The frame around every inspector: its tabs, the panel and what stands below. */
export function InspectorShell({
  primaryTab = 'text',
  onPrimaryTabChange,
  textSubTab = 'basic',
  onTextSubTabChange,
  showPrimaryTabs = true,
  primaryTabs,
  showTextSubTabs = true,
  renderPrimaryPanel,
  children,
  footer,
}: InspectorShellProps) {
  const { t } = useI18n()
  const offered = INSPECTOR_TABS.filter(({ value }) => primaryTabs?.includes(value) ?? true)
  const hasSubTabs = showPrimaryTabs && showTextSubTabs && primaryTab === 'text'
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps keys from going further
    <div className="mix-inspector" data-testid="mix-inspector-shell" onKeyDown={keepSliderKeys}>
      {showPrimaryTabs && (
        <TabBar
          className="mix-inspector__tabs"
          label={t('inspector.aria')}
          tabs={offered.map(({ value, labelKey, badge }) => ({
            value,
            label: (
              <>
                {t(labelKey)}
                {badge && <small>{badge}</small>}
              </>
            ),
          }))}
          value={primaryTab}
          onChange={(tab) => onPrimaryTabChange?.(tab)}
        />
      )}
      {hasSubTabs && onTextSubTabChange && (
        <Segmented
          className="mix-inspector__choice"
          label={t('inspector.textStyleAria')}
          tabs={TEXT_SUB_TABS.map(({ value, labelKey }) => ({ value, label: t(labelKey) }))}
          value={textSubTab}
          onChange={onTextSubTabChange}
        />
      )}
      {renderPrimaryPanel ? (
        <AnimatedTabPanels
          className="mix-inspector__panel"
          variant="mix-insp"
          tabs={INSPECTOR_TABS}
          active={primaryTab}
        >
          {renderPrimaryPanel}
        </AnimatedTabPanels>
      ) : (
        <div className="mix-inspector__panel">{children}</div>
      )}
      {footer && <footer className="mix-inspector__footer">{footer}</footer>}
    </div>
  )
}

export function InspectorPlaceholder({ title }: { title: string }) {
  const { t } = useI18n()
  return <EmptyState title={t('inspector.comingSoon', { title })} />
}
