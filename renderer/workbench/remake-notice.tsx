import { Check, X } from 'lucide-react'
import { clamp } from '../../common/numbers'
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
          {`${done ? '爆款复刻成功' : '爆款复刻中'} ${Math.round(clamp(percent, 0, 100))}%`}
        </span>
        <button type="button" className="link" data-testid="remake-notice-view" onClick={onView}>
          点击查看
        </button>
        <button
          type="button"
          className="ib"
          aria-label="关闭"
          data-instant-tip="关闭（后台继续解析）"
          data-testid="remake-notice-close"
          onClick={onDismiss}
        >
          <X className="i i-14" />
        </button>
      </div>
    </PageOverlayPortal>
  )
}
