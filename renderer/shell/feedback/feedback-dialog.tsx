/*
 * Collects a text and screenshots and sends them through the bridge as a report. A window event
 * opens the dialog, so callers need neither a context nor a reference to it. The text lives here,
 * while the images and their limits are kept by `useFeedbackImages`. A report that is sent or
 * cancelled empties both; one that fails leaves both in place for another try.
 */
import { useEffect, useState } from 'react'
import type { Bridge } from '../../../bridge/objects'
import { useI18n } from '../../i18n/locale'
import { DotsSpinner } from '../../ui/kit/dots-spinner'
import { Field } from '../../ui/kit/field'
import { Modal, ModalFooter } from '../../ui/kit/modal'
import { TextArea } from '../../ui/kit/text-fields'
import { useToast } from '../../ui/toast/toast'
import './feedback-dialog.css'
import { useEscape } from '../../ui/kit/use-escape'
import { useImagePaste } from '../../ui/kit/use-image-paste'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import { FEEDBACK_MAX_CHARS } from './feedback-images'
import { FeedbackScreenshots } from './feedback-screenshots'
import { useFeedbackImages } from './use-feedback-images'

const OPEN_FEEDBACK_EVENT = 'lumivast:open-feedback'

/**
 * Has an effect only while a `FeedbackDialog` is mounted, as nothing else here listens.
 */
export const openFeedbackDialog = () => void window.dispatchEvent(new Event(OPEN_FEEDBACK_EVENT))

/** A report on a problem, from any page. It always opens empty. */
export function FeedbackDialog() {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const [open, setOpen] = useState(false)
  const [text, setText] = useState('')
  const [submitting, setSubmitting] = useState(false)
  const { images, addFiles, choose, addFromClipboard, remove, clear } = useFeedbackImages()
  // Pasting is off while the report is on its way, like the other ways to change it.
  useImagePaste(open && !submitting, { onFiles: addFiles, onNothing: addFromClipboard })

  useEffect(() => {
    const show = () => setOpen(true)
    window.addEventListener(OPEN_FEEDBACK_EVENT, show)
    return () => window.removeEventListener(OPEN_FEEDBACK_EVENT, show)
  }, [])

  // The one way out, for cancelling as well as for success. `clear` also releases the images and
  // drops the ones still being read.
  const closeEmptied = () => {
    setOpen(false)
    setText('')
    clear()
  }
  const submit = async () => {
    // Text of spaces only becomes empty here and is refused by the next check.
    const content = text.trim()
    if (!content) return toast(t('feedback.needContent'))
    // The field's `maxLength` restrains only what the user enters; this check holds for the text
    // that is sent. Exactly 2000 characters pass.
    if (content.length > FEEDBACK_MAX_CHARS) return toast(t('feedback.contentTooLong', { count: FEEDBACK_MAX_CHARS }))
    // `Partial` makes the compiler ask for the check below, since the page may run without the
    // bridge.
    const { feedback }: Partial<Bridge> = window
    if (!feedback?.submit) return toast(t('feedback.unsupportedEnv'))
    setSubmitting(true)
    try {
      // Only these three fields cross the bridge; the id and the preview address mean something in
      // this page alone.
      const answer = await feedback.submit({
        content,
        images: images.map(({ name, mime, bytes }) => ({ name, mime, bytes })),
      })
      // Returns before `closeEmptied`, so the user's input stays.
      if (!answer.ok) return toastError(answer.error || t('feedback.submitFailed'))
      closeEmptied()
      toast(t('feedback.submitted'), { tone: 'success' })
    } catch (failure) {
      // An error with a message is shown as it is, anything else thrown gives the general text.
      toastError(failure instanceof Error && failure.message ? failure : t('feedback.submitFailed'))
    } finally {
      // Runs after the early return above too; without it the dialog would stay locked after a
      // refusal.
      setSubmitting(false)
    }
  }
  // While sending there is no way to close, neither by the buttons nor by Escape, so the answer
  // always meets the report it belongs to.
  const close = submitting ? undefined : closeEmptied
  useEscape(closeEmptied, open && !submitting)
  return (
    <Modal
      open={open}
      title={t('feedback.title')}
      width="480px"
      closable={!submitting}
      closeOnBackdrop={false}
      onClose={close}
      footer={
        <ModalFooter
          confirmDisabled={submitting}
          confirmLabel={
            submitting ? (
              <>
                <DotsSpinner className="feedback__spinner" />
                {t('feedback.submitting')}
              </>
            ) : (
              t('feedback.submit')
            )
          }
          onCancel={close}
          onConfirm={submit}
        />
      }
    >
      <div className="feedback">
        <FeedbackScreenshots images={images} disabled={submitting} onAdd={choose} onRemove={remove} />
        <FeedbackText value={text} disabled={submitting} onChange={setText} />
      </div>
    </Modal>
  )
}

interface FeedbackTextProps {
  value: string
  disabled: boolean
  onChange: (text: string) => void
}

/**
 * The counter takes the trimmed length, the same that `submit` checks: " ab " reads 2/2000.
 */
function FeedbackText({ value, disabled, onChange }: FeedbackTextProps) {
  const { t } = useI18n()
  const field = useOpeningFocus<HTMLTextAreaElement>()
  return (
    <Field
      label={t('feedback.contentLabel')}
      className="feedback__text"
      note={<span className="num">{`${value.trim().length}/${FEEDBACK_MAX_CHARS}`}</span>}
    >
      <TextArea
        ref={field}
        rows={6}
        maxLength={FEEDBACK_MAX_CHARS}
        placeholder={t('feedback.contentPlaceholder')}
        disabled={disabled}
        data-testid="settings-feedback-content"
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
    </Field>
  )
}
