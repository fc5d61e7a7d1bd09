import { TriangleAlert } from 'lucide-react'
import { useId } from 'react'
import { createPortal } from 'react-dom'
import { Button } from '../../ui/kit/button'
import './app-close-confirm-dialog.css'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import { useCloseRequest } from './use-close-request'

/** Asks before the window closes, over whatever page is on screen. */
export function AppCloseConfirmDialog() {
  const { state, stay, saveAndLeave } = useCloseRequest()
  if (state === 'closed') return null
  return createPortal(
    <CloseQuestion saving={state === 'saving'} onCancel={stay} onConfirm={saveAndLeave} />,
    document.body,
  )
}

interface CloseQuestionProps {
  saving: boolean
  onCancel: () => void
  onConfirm: () => void
}

function CloseQuestion({ saving, onCancel, onConfirm }: CloseQuestionProps) {
  const id = useId()
  const cancelButton = useOpeningFocus<HTMLButtonElement>()
  useEscape(onCancel)
  return (
    <div className="app-close-confirm">
      <div className="app-close-confirm__backdrop" aria-hidden="true" onClick={onCancel} />
      <div
        className="app-close-confirm__panel"
        role="alertdialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-text`}
        data-testid="app-close-confirm"
      >
        <span className="app-close-confirm__icon">
          <TriangleAlert className="i i-20" />
        </span>
        <div>
          <h2 id={`${id}-title`}>确认退出Nimbrel？</h2>
          <p id={`${id}-text`}>正在进行的导出 / 合成任务会被中断，已保存的项目不受影响。</p>
        </div>
        <footer>
          <Button
            ref={cancelButton}
            variant="secondary"
            disabled={saving}
            data-testid="app-close-confirm-cancel"
            onClick={onCancel}
          >
            取消
          </Button>
          <Button
            variant="danger"
            busy={saving}
            disabled={saving}
            data-testid="app-close-confirm-ok"
            onClick={onConfirm}
          >
            {saving ? '保存中…' : '退出'}
          </Button>
        </footer>
      </div>
    </div>
  )
}
