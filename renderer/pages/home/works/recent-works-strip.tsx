import { type ReactNode, useEffect, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { TabBar } from '../../../ui/kit/tabs'
import { AnimatedTabPanels } from '../../../ui/media/animated-tab-panels'
import './recent-works-strip.css'
import { useWorkContextMenu } from './use-work-context-menu'
import { RemixWorkCard } from './work-card'
import { WorkContextMenu } from './work-context-menu'
import { WorkSkeletons } from './work-skeletons'
import { useRemixExportWorks } from './works-provider'

const FILTERS = ['viral-clone', 'ai-film', 'smart-slice'] as const
type Filter = (typeof FILTERS)[number]

interface RecentWorksStripProps {
  /** As many as stand in a row. */
  count: number
  onViewMore: () => void
  /** Told how many works there are, since the page sizes itself by it. */
  onItemsCountChange: (count: number) => void
}

/** The newest works in one row. Only batch mixes make works so far. */
export function RecentWorksStrip({ count, onViewMore, onItemsCountChange }: RecentWorksStripProps) {
  const { t } = useI18n()
  const [filter, setFilter] = useState<Filter>('viral-clone')
  const { items } = useRemixExportWorks()
  useEffect(() => onItemsCountChange(items.length), [items.length, onItemsCountChange])
  const tabs = FILTERS.map((value) => ({ value, label: t(`home.recent.filter.${value}`) }))
  return (
    <section className="recent-works">
      <header className="home-strip__head" data-home-part="recent-head">
        <h2>{t('home.recent.title')}</h2>
        <TabBar tabs={tabs} value={filter} onChange={setFilter} label={t('home.recent.filtersAria')} />
        <button type="button" className="link" onClick={onViewMore}>
          {`${t('remixWorks.viewMore')} >`}
        </button>
      </header>
      <AnimatedTabPanels active={filter} tabs={tabs}>
        {(value) => <RecentWorks count={value === 'viral-clone' ? count : 0} />}
      </AnimatedTabPanels>
    </section>
  )
}

function RecentWorks({ count }: Pick<RecentWorksStripProps, 'count'>): ReactNode {
  const { t } = useI18n()
  const menu = useWorkContextMenu()
  const { items, loading, error, reload } = useRemixExportWorks()
  const shown = items.slice(0, count)
  if (loading && !items.length) return <WorkSkeletons className="works-strip" count={6} />
  if (error && !items.length) return <ErrorState className="recent-works__state" title={error} onRetry={reload} />
  if (!shown.length) return <EmptyState className="recent-works__state" title={t('home.recent.empty')} />
  return (
    // biome-ignore lint/a11y/useSemanticElements: its items are cards
    <div className="works-strip" role="list">
      {shown.map((work) => (
        <RemixWorkCard key={work.taskId} work={work} menu={menu} />
      ))}
      <WorkContextMenu {...menu} />
    </div>
  )
}
