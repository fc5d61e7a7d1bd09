import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { useLoadMoreFeedback } from '../../../ui/kit/use-load-more-feedback'
import { useToast } from '../../../ui/toast/toast'

export function ListFoot({ hasMore, onShowMore }: { hasMore: boolean; onShowMore: () => void }) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { busy, start } = useLoadMoreFeedback({
    onDone: () => {
      onShowMore()
      toast(t('mixPreview.list.loaded'))
    },
  })
  if (!hasMore)
    return (
      <p className="variant-grid__end" data-testid="mix-preview-end">
        {t('mixPreview.list.loadedAll')}
      </p>
    )
  return (
    <div className="variant-grid__more">
      <Button variant="secondary" busy={busy} disabled={busy} data-testid="mix-preview-load-more" onClick={start}>
        {t(busy ? 'common.loading' : 'mixPreview.list.loadMore')}
      </Button>
    </div>
  )
}
