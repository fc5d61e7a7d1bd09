import type { CSSProperties } from 'react'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { EmptyState } from '../../ui/kit/states'
import './coming-soon-panel.css'
import { RESOURCE_TABS } from './resource-tabs'

export interface ComingSoonPanelProps {
  title: string
  style?: CSSProperties
  className?: string
  testId?: string
}

/** Stands where a panel is still to come. */
export function ComingSoonPanel({ title, style, className, testId = 'mix-coming-soon-panel' }: ComingSoonPanelProps) {
  const { t } = useI18n()
  return (
    <div className={classNames('coming-soon-panel', className)} style={style} data-testid={testId}>
      <EmptyState title={title} hint={t('mixEdit.pane.comingSoon')} />
    </div>
  )
}

/** For a tab without a panel, known by name or not. */
export function ComingSoonTab({ tab }: { tab: string }) {
  const { t } = useI18n()
  return <ComingSoonPanel title={t(RESOURCE_TABS.find(({ id }) => id === tab)?.labelKey ?? 'mixEdit.pane.fallback')} />
}
