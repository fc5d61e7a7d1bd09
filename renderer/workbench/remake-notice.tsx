import { Check, X } from 'lucide-react'
import { clamp } from '../../common/numbers'
import { useI18n } from '../i18n/locale'
import { DotsSpinner } from '../ui/kit/dots-spinner'
import { PageOverlayPortal } from '../ui/kit/page-overlay'
import './remake-notice.css'

export interface RemakeNoticeProps {
  open: boolean
  done: boolean
  percent?: number
  onView: () => void
  onDismiss: () => void
}

/** Tells of a remake that goes on, or has ended, while the user does something else. */
export function RemakeNotice({ open, done, percent = 0, onView, onDismiss }: RemakeNoticeProps) {
  const { t } = useI18n()
  if (!open) return null
  return (
    <PageOverlayPortal>
      <div className="remake-notice" role="status" data-testid="remake-background-notice" data-done={done}>
        {done ? (
          <span className="remake-notice__check">
            <Check className="i i-14" />
          </span>
        ) : (
          <DotsSpinner className="remake-notice__spinner" />
        )}
        <span className="remake-notice__title num cut" data-testid="remake-notice-title">
          {`${t(done ? 'workbench.remakeDone' : 'workbench.remakeRunning')} ${Math.round(clamp(percent, 0, 100))}%`}
        </span>
        <button type="button" className="link" data-testid="remake-notice-view" onClick={onView}>
          {t('workbench.remakeView')}
        </button>
        <button
          type="button"
          className="ib"
          aria-label={t('common.close')}
          data-instant-tip={t('workbench.remakeDismiss')}
          data-testid="remake-notice-close"
          onClick={onDismiss}
        >
          <X className="i i-14" />
        </button>
      </div>
    </PageOverlayPortal>
  )
}
