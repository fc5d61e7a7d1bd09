import { useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { INSPIRATION_SAMPLES } from '../../../shell/site-settings'
import { BlankTaskDialog } from '../create/blank-task-dialog'
import { CreateFromLinkBar } from '../create/create-from-link-bar'
import type { WorkbenchRoute } from '../routes'
import { RecentWorksStrip } from '../works/recent-works-strip'
import { RemixExportWorksProvider } from '../works/works-provider'
import { FeatureShortcuts } from './feature-shortcuts'
import './home-dashboard-page.css'
import { InspirationStrip } from './inspiration-strip'
import { useHomeFitLayout } from './use-home-fit-layout'

/** Where every day begins: a video becomes work, and earlier work goes on. */
export function HomeDashboardPage({ onNavigate }: { onNavigate: (route: WorkbenchRoute) => void }) {
  const { t } = useI18n()
  const page = useRef<HTMLDivElement>(null)
  const [startsBlank, setStartsBlank] = useState(false)
  const [recentCount, setRecentCount] = useState(0)
  const recentShown = useHomeFitLayout(page, {
    inspireAvailable: INSPIRATION_SAMPLES.length,
    recentAvailable: recentCount,
  })
  return (
    <div ref={page} className="home-dashboard scroll" data-testid="home-dashboard">
      <section className="home-create">
        <h1 data-home-part="title">{t('home.create.title')}</h1>
        <div data-home-part="bar">
          <CreateFromLinkBar />
        </div>
        <FeatureShortcuts onStartBlank={() => setStartsBlank(true)} onNavigate={onNavigate} />
      </section>
      <RemixExportWorksProvider aggregateAll>
        <RecentWorksStrip
          count={recentShown}
          onViewMore={() => onNavigate('viral-clone')}
          onItemsCountChange={setRecentCount}
        />
      </RemixExportWorksProvider>
      {INSPIRATION_SAMPLES.length > 0 && <InspirationStrip />}
      <BlankTaskDialog open={startsBlank} onClose={() => setStartsBlank(false)} />
    </div>
  )
}
