import { TriangleAlert } from 'lucide-react'
import { type ReactNode, useId } from 'react'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import './question-dialog.css'

interface QuestionDialogProps {
  title: ReactNode
  /** What the user has to know before the answer. */
  children: ReactNode
  /** The answers; the last one is the usual one. */
  answers: ReactNode
  onCancel: () => void
  'data-testid'?: string
}

/** A question above the page. Escape and a click beside it leave everything as it is. */
export function QuestionDialog({ title, children, answers, onCancel, ...rest }: QuestionDialogProps) {
  const titleId = useId()
  const textId = useId()
  const panel = useOpeningFocus<HTMLDivElement>()
  useEscape(onCancel)
  return (
    <PageOverlayPortal>
      <div className="ui-modal ui-modal--dark is-raised" data-testid={rest['data-testid']}>
        <div className="ui-modal__backdrop" aria-hidden="true" onClick={onCancel} />
        <div
          ref={panel}
          tabIndex={-1}
          role="alertdialog"
          aria-modal="true"
          aria-labelledby={titleId}
          aria-describedby={textId}
          className="ui-modal__panel ui-modal__panel--rounded mix-question"
        >
          <h2 className="ui-modal__title mix-question__title" id={titleId}>
            <TriangleAlert className="i i-18" />
            {title}
          </h2>
          <div className="mix-question__text" id={textId}>
            {children}
          </div>
          <div className="mix-question__answers">{answers}</div>
        </div>
      </div>
    </PageOverlayPortal>
  )
}
