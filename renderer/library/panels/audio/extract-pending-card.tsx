import { useI18n } from '../../../i18n/locale'
import { useSmoothedTaskProgress } from '../../../task-center/use-smoothed-task-progress'
import { UploadProgressMeta } from '../../uploads/upload-placeholder-card'
import type { UploadRow } from '../../uploads/upload-rows'

export interface ExtractProgress {
  running: boolean
  links: { total: number; done: number }
  uploads: readonly UploadRow[]
}

const PENDING_ID = 'mix-audio-extract-pending'
/** The share of the bar that stands for fetching the films behind links. */
const LINK_SHARE = 30

function extractPercent({ links, uploads }: Pick<ExtractProgress, 'links' | 'uploads'>): number {
  const mean = uploads.reduce((sum, { percent }) => sum + percent, 0) / (uploads.length || 1)
  if (uploads.length) return Math.round(links.total > 0 ? LINK_SHARE + mean * (1 - LINK_SHARE / 100) : mean)
  return links.total > 0 ? Math.min(LINK_SHARE, Math.round((links.done / links.total) * LINK_SHARE)) : 0
}

/** One card for everything that is still on its way into My audio. */
export function AudioExtractPendingCard({ running, links, uploads }: ExtractProgress) {
  const { t } = useI18n()
  const target = extractPercent({ links, uploads })
  const percent = useSmoothedTaskProgress({ id: PENDING_ID, percent: target, status: 'running' }, 'uniform')
  const title = t('mixAudio.extractProcessing')
  const detail = () => {
    if (uploads.length) return t('mixAudio.extractPendingFiles', { count: uploads.length })
    return links.total ? t('mixAudio.extractPendingLinks', { count: links.total }) : t('mixAudio.extractRunning')
  }
  return (
    <article
      className="home-work-card home-work-card--dravio material-card upload-card"
      title={title}
      aria-label={title}
      data-testid={PENDING_ID}
    >
      <div className="home-work-card__thumb">
        <span className="upload-card__picture skel" />
        <UploadProgressMeta percent={percent} />
      </div>
      <p className="home-work-card__title cut">
        {running && !uploads.length ? t('mixAudio.extractParsingShort') : title}
      </p>
      <small className="home-work-card__meta cut num">{detail()}</small>
    </article>
  )
}
