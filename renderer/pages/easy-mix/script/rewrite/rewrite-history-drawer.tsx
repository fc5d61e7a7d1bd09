import type { RewriteRecord } from '../../../../../common/records/remix'
import { useI18n } from '../../../../i18n/locale'
import { Button } from '../../../../ui/kit/button'
import { classNames } from '../../../../ui/kit/class-names'
import { PageOverlayPortal } from '../../../../ui/kit/page-overlay'
import { EmptyState } from '../../../../ui/kit/states'
import { useEscape } from '../../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../../ui/kit/use-opening-focus'
import '../../../../task-center/task-drawer.css'
import './rewrite-history-drawer.css'
import { formatRewriteTime, rewriteRecordSummary, rewriteStatusLabel } from './rewrite-record'
import {
  REWRITE_STATUS_CANCELLED,
  REWRITE_STATUS_FAILED,
  REWRITE_STATUS_RUNNING,
  REWRITE_STATUS_SUCCESS,
} from './wait-for-rewrite'

interface RewriteHistoryDrawerProps {
  items: readonly RewriteRecord[]
  loading: boolean
  onClose: () => void
  onApply: (rewriteId: number) => void
  onRetry?: (record: RewriteRecord) => void
}

export function RewriteHistoryDrawer({ items, loading, onClose, ...actions }: RewriteHistoryDrawerProps) {
  const { t } = useI18n()
  const close = useOpeningFocus<HTMLButtonElement>()
  useEscape(onClose)
  return (
    <PageOverlayPortal>
      <div data-testid="rewrite-history-drawer">
        <div className="task-drawer-backdrop" aria-hidden="true" onClick={onClose} />
        <aside
          role="dialog"
          className="task-drawer"
          aria-label={t('batchRewrite.history')}
          data-testid="rewrite-history-panel"
        >
          <header className="task-drawer__head">
            <h2>{t('batchRewrite.history')}</h2>
            <Button
              ref={close}
              variant="ghost"
              size="sm"
              aria-label={t('rewriteHistory.closeAria')}
              data-testid="rewrite-history-close"
              onClick={onClose}
            >
              {t('common.close')}
            </Button>
          </header>
          <div className="task-drawer__body scroll" aria-busy={loading}>
            {loading && !items.length && <p className="rewrite-history__note">{t('common.loading')}</p>}
            {!loading && !items.length && <EmptyState title={t('rewriteHistory.empty')} />}
            <ul>
              {items.map((record) => (
                <HistoryCard key={record.rewriteId} record={record} {...actions} />
              ))}
            </ul>
          </div>
        </aside>
      </div>
    </PageOverlayPortal>
  )
}

const TAGS: Partial<Record<number, string>> = {
  [REWRITE_STATUS_RUNNING]: 'tag--run',
  [REWRITE_STATUS_SUCCESS]: 'tag--ok',
  [REWRITE_STATUS_FAILED]: 'tag--bad',
}

type HistoryCardProps = Pick<RewriteHistoryDrawerProps, 'onApply' | 'onRetry'> & { record: RewriteRecord }

function HistoryCard({ record, onApply, onRetry }: HistoryCardProps) {
  const { rewriteId, rewriteStatus, createTime, rewriteCount = 0 } = record
  const { t } = useI18n()
  const summary = rewriteRecordSummary(record)
  const isRepeatable = rewriteStatus === REWRITE_STATUS_FAILED || rewriteStatus === REWRITE_STATUS_CANCELLED
  return (
    <li className="rewrite-history__card">
      <div className="rewrite-history__row">
        <time className="num">{formatRewriteTime(createTime)}</time>
        <span className={classNames('tag', TAGS[rewriteStatus])}>{rewriteStatusLabel(rewriteStatus)}</span>
      </div>
      <p className="rewrite-history__summary" title={summary}>
        {summary}
      </p>
      <div className="rewrite-history__row">
        <small>{t('rewriteHistory.perShotCandidates', { count: rewriteCount })}</small>
        {rewriteStatus === REWRITE_STATUS_SUCCESS && (
          <Button variant="soft" size="sm" onClick={() => onApply(rewriteId)}>
            {t('rewriteHistory.apply')}
          </Button>
        )}
        {isRepeatable && onRetry && (
          <Button
            variant="secondary"
            size="sm"
            data-testid={`rewrite-history-retry-${rewriteId}`}
            onClick={() => onRetry(record)}
          >
            {t('common.retry')}
          </Button>
        )}
      </div>
      {rewriteStatus === REWRITE_STATUS_FAILED && <small>{t('rewriteHistory.failedHint')}</small>}
      {rewriteStatus === REWRITE_STATUS_RUNNING && <small>{t('rewriteHistory.runningHint')}</small>}
    </li>
  )
}
