/*
 * Shows the listed works as cards, with the states for loading, failure and no result, and a
 * footer that fetches more. Both components read the same list from the provider. The grid owns
 * the one menu state, passes it to each card to be opened, and draws the menu itself after the
 * footer.
 */
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { useLoadMoreFeedback } from '../../../ui/kit/use-load-more-feedback'
import { useToast } from '../../../ui/toast/toast'
import { useWorkContextMenu } from './use-work-context-menu'
import { RemixWorkCard } from './work-card'
import { WorkContextMenu } from './work-context-menu'
import { WorkSkeletons } from './work-skeletons'
import './works-grid.css'
import { useRemixExportWorks } from './works-provider'

export function RemixWorksGrid() {
  const { t } = useI18n()
  const menu = useWorkContextMenu()
  const { items, loading, error, reload, keyword } = useRemixExportWorks()
  const searched = keyword.trim()
  // Skeletons stand in just for an empty list. A reload keeps the cards on screen, and after a
  // failed one the error appears above them.
  if (loading && !items.length) return <WorkSkeletons className="works-grid" count={12} />
  return (
    <>
      {error && <ErrorState title={error} onRetry={reload} />}
      {!loading && !error && !items.length && (
        <EmptyState
          className="works-grid__empty"
          title={searched ? t('mixCloud.search.nothingFound', { keyword: searched }) : t('remixWorks.noWorks')}
        />
      )}
      {items.length > 0 && (
        // biome-ignore lint/a11y/useSemanticElements: its items are cards
        <div className="works-grid" role="list">
          {items.map((work) => (
            <RemixWorkCard key={work.taskId} work={work} menu={menu} />
          ))}
        </div>
      )}
      <GridFooter />
      <WorkContextMenu {...menu} />
    </>
  )
}

function GridFooter() {
  const { t } = useI18n()
  const { toast } = useToast()
  const { items, total, loading, error, loadMore } = useRemixExportWorks()
  // The end of loading is also reached by a failure, which must not be announced as loaded.
  const more = useLoadMoreFeedback({ loading, onDone: () => !error && toast(t('mixPreview.list.loaded')) })
  if (!items.length) return null
  if (more.busy)
    return (
      <p className="works-grid__foot" role="status">
        <DotsSpinner />
        {t('common.loading')}
      </p>
    )
  // With 40 of 49 works the button is offered; at 49 of 49 the closing line takes its place.
  if (items.length >= total) return <p className="works-grid__foot">{t('mixPreview.list.loadedAll')}</p>
  const showMore = () => {
    // This press alone starts the feedback; a reload raises the same `loading` without it.
    more.start()
    void loadMore()
  }
  return (
    <p className="works-grid__foot">
      <Button variant="secondary" onClick={showMore}>
        {t('mixPreview.list.loadMore')}
      </Button>
    </p>
  )
}
