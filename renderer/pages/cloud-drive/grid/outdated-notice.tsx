import { CloudOff } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import './outdated-notice.css'

interface OutdatedNoticeProps {
  error: string
  onRetry: () => void
}

/** Above entries that could not be looked up again. */
export function OutdatedNotice({ error, onRetry }: OutdatedNoticeProps) {
  const { t } = useI18n()
  if (!error) return null
  return (
    <p className="drive-notice" role="status">
      <CloudOff className="i" />
      <span className="cut">{t('common.loadFailedBecause', { reason: error })}</span>
      <button type="button" className="link" onClick={onRetry}>
        {t('common.retry')}
      </button>
    </p>
  )
}
