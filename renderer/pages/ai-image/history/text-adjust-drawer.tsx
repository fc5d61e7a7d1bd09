import { X } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { Bridge } from '../../../../bridge/objects'
import { useI18n } from '../../../i18n/locale'
import { reapplyTitleBarOverlay } from '../../../shell/title-bar/caption-overlay'
import { Button } from '../../../ui/kit/button'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { ErrorState } from '../../../ui/kit/states'
import { TextInput } from '../../../ui/kit/text-fields'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import { useToast } from '../../../ui/toast/toast'
import { askImageGen } from '../ask-image-gen'
import type { AiImageCategory } from '../codes'
import { orderImages } from '../order-images'
import { FramedPicture } from '../results/picture-modal'
import { diffResultTexts } from '../results/task-results'
import type { AiImageSubmitRequest } from '../submit-request'
import type { ResultTarget } from './result-target'
import './text-adjust-drawer.css'

export interface TextAdjustDrawerProps {
  target: ResultTarget
  onClose: () => void
  onRequestSubmit: (request: AiImageSubmitRequest) => void
  onDone: () => void
}

export const TextAdjustDrawer = (props: TextAdjustDrawerProps) => (
  <PageOverlayPortal>
    <OpenDrawer {...props} />
  </PageOverlayPortal>
)

function OpenDrawer({ target: { task, index }, onClose, onRequestSubmit, onDone }: TextAdjustDrawerProps) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { read, edited, error, edit, retry } = useResultTexts(task.id, index)
  const [submitting, setSubmitting] = useState(false)
  const close = useOpeningFocus<HTMLButtonElement>()
  const texts = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (read && document.activeElement === close.current) texts.current?.querySelector('input')?.focus()
  }, [read, close])
  useEscape(onClose)
  useWhiteCaptionButtons()

  const edits = diffResultTexts(read ?? [], edited)
  const submit = async (projectId: number) => {
    setSubmitting(true)
    const request = { taskId: task.id, resultIndex: index, projectId, edits }
    const order = { genType: task.genType, pictures: task.inputImageKeys, text: task.instruction }
    const answer = await orderImages(order, (imageGen) => imageGen.createTextEdit(request))
    setSubmitting(false)
    if (!answer.ok) return toast(answer.error, { tone: 'error' })
    toast(t('aiImage.toast.textSubmitted'))
    onDone()
  }
  return (
    <div className="ui-modal text-adjust">
      <div className="ui-modal__backdrop" aria-hidden="true" onClick={onClose} />
      <div className="text-adjust__panel" role="dialog" aria-modal="true" aria-label={t('aiImage.editPicture')}>
        <header>
          {t('aiImage.editPicture')}
          <button
            ref={close}
            type="button"
            className="ui-modal__close"
            aria-label={t('common.close')}
            onClick={onClose}
          >
            <X className="i i-18" />
          </button>
        </header>
        <div className="text-adjust__picture">
          <FramedPicture
            url={task.results.find((result) => result.index === index)?.url}
            missing={t('aiImage.noPicture')}
          />
          <span className="tag tag--film corner corner--tl">{t('aiImage.original')}</span>
        </div>
        <div ref={texts} className="text-adjust__texts scroll">
          {error ? (
            <ErrorState title={error} onRetry={retry} />
          ) : !read ? (
            <p className="text-adjust__note" role="status">
              <DotsSpinner />
              {t('aiImage.readingTexts')}
            </p>
          ) : (
            read.map((text, place) => (
              <TextInput
                // biome-ignore lint/suspicious/noArrayIndexKey: texts are known by their place alone
                key={place}
                fullWidth
                className={(edited[place] ?? '').trim() === text.trim() ? undefined : 'is-changed'}
                aria-label={t('aiImage.textNumber', { n: place + 1 })}
                placeholder={t('aiImage.textPlaceholder')}
                value={edited[place]}
                onChange={(event) => edit(place, event.target.value)}
              />
            ))
          )}
          {read?.length === 0 && <p className="text-adjust__note">{t('aiImage.noTexts')}</p>}
        </div>
        <footer>
          <Button variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button
            busy={submitting}
            disabled={submitting || !edits.length}
            onClick={() => onRequestSubmit({ genType: task.genType as AiImageCategory, submit })}
          >
            {t('aiImage.confirmAdjust')}
          </Button>
        </footer>
      </div>
    </div>
  )
}

/** The words on a result, as read from the picture and as the user wants them. */
function useResultTexts(taskId: number, index: number) {
  const [read, setRead] = useState<readonly string[]>()
  const [edited, setEdited] = useState<readonly string[]>([])
  const [error, setError] = useState('')
  const [turn, setTurn] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another turn reads again
  useEffect(() => {
    let isOver = false
    void askImageGen((imageGen) => imageGen.resultTexts({ taskId, index })).then((answer) => {
      if (isOver) return
      if (!answer.ok) return setError(answer.error)
      const texts = (answer.data?.texts ?? []).map((text) => text ?? '')
      setRead(texts)
      setEdited(texts)
      setError('')
    })
    return () => {
      isOver = true
    }
  }, [taskId, index, turn])
  return {
    read,
    edited,
    error,
    edit: (place: number, text: string) => setEdited(edited.map((old, at) => (at === place ? text : old))),
    retry(quietly: boolean) {
      if (!quietly) setError('')
      setTurn(turn + 1)
    },
  }
}

/** The drawer reaches under the buttons that the system draws. */
function useWhiteCaptionButtons(): void {
  useEffect(() => {
    const { api }: Partial<Bridge> = window
    if (api?.platform !== 'win32') return
    void api.setTitleBarOverlay({ color: '#ffffff', symbolColor: '#1f2937', height: 38 })
    return reapplyTitleBarOverlay
  }, [])
}
