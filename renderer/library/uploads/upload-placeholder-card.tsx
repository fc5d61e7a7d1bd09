import { Upload } from 'lucide-react'
import type { CSSProperties } from 'react'
import { useI18n } from '../../i18n/locale'
import { useSmoothedTaskProgress } from '../../task-center/use-smoothed-task-progress'
import { displayFileName } from '../../ui/file-names'
import type { UploadRow } from './upload-rows'
import './upload-placeholder-card.css'

export interface UploadPlaceholderCardProps {
  placeholder: UploadRow
  layout?: 'music' | 'default'
  showFileName?: boolean
}

/** Holds the place of a file that is still being uploaded. */
export function UploadPlaceholderCard({
  placeholder,
  layout = 'default',
  showFileName = false,
}: UploadPlaceholderCardProps) {
  const { t } = useI18n()
  const { taskId, name, status, stepLabel } = placeholder
  const percent = useSmoothedTaskProgress({ id: taskId, percent: placeholder.percent, status }, 'uniform')
  const isMusic = layout === 'music'
  return (
    <article
      className={`home-work-card home-work-card--dravio material-card upload-card${isMusic ? ' upload-card--music' : ''}`}
      title={name}
      aria-label={t('uploadCard.uploading', { name })}
      data-testid="mix-upload-placeholder-card"
    >
      <div className="home-work-card__thumb">
        {showFileName ? (
          <span className="upload-card__picture skel" />
        ) : (
          <Upload className="i i-20 upload-card__arrow" aria-hidden="true" />
        )}
        <UploadProgressMeta percent={percent} stepLabel={isMusic || showFileName ? stepLabel : undefined} />
      </div>
      <p className="home-work-card__title cut">{displayFileName(name, false)}</p>
    </article>
  )
}

export function UploadProgressMeta({ percent, stepLabel = '' }: { percent: number; stepLabel?: string }) {
  const { fromChinese } = useI18n()
  return (
    <span className="upload-card__progress num">
      <span className="cut">{`${percent}% ${fromChinese(stepLabel)}`.trim()}</span>
      <span className="bar" style={{ '--v': `${percent}%` } as CSSProperties} />
    </span>
  )
}
