/*
 * Shows the screenshots of a report as small pictures that can be enlarged or removed, with a
 * button to add more. The list belongs to the caller: adding and removing go out through
 * callbacks, and the new list comes back as a prop. Only the choice of the enlarged picture is
 * kept here.
 */
import { Plus, X } from 'lucide-react'
import { useId, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { useGuardedAction } from '../../ui/kit/guarded-action'
import { PageOverlayPortal } from '../../ui/kit/page-overlay'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import { FEEDBACK_MAX_IMAGES, type FeedbackImage } from './feedback-images'

export interface FeedbackScreenshotsProps {
  images: readonly FeedbackImage[]
  /**
   * Blocks adding and removing; pictures can still be enlarged.
   */
  disabled: boolean
  onAdd: () => Promise<void>
  /**
   * Gets the image's id, not its place in the list, which shifts when another one goes.
   */
  onRemove: (id: string) => void
}

export function FeedbackScreenshots({ images, disabled, onAdd, onRemove }: FeedbackScreenshotsProps) {
  const { t } = useI18n()
  // Ties the section to its visible label for screen readers, with an id that is unique on the
  // page.
  const id = useId()
  const { tryRunGuarded } = useGuardedAction()
  const [previewedId, setPreviewedId] = useState<string | null>(null)
  // Looked up on each drawing instead of stored, so the preview goes away by itself when its image
  // leaves the list. A stored image could leave a preview with a released address.
  const previewed = images.find((image) => image.id === previewedId)

  // The add button disappears at six images. With five it is still there, even though a choice of
  // several files then exceeds the limit; that is for `onAdd` to deal with.
  return (
    <section className="field" aria-labelledby={id}>
      <span className="field__label" id={id}>
        {t('feedback.uploadHint')}
      </span>
      <div className="feedback__images">
        {images.map((image) => (
          <div key={image.id} className="feedback__image">
            <button
              type="button"
              aria-label={t('feedback.previewImage')}
              title={image.name}
              onClick={() => setPreviewedId(image.id)}
            >
              <img src={image.previewUrl} alt="" />
            </button>
            <button
              type="button"
              className="feedback__remove"
              aria-label={t('feedback.removeImage')}
              disabled={disabled}
              onClick={() => onRemove(image.id)}
            >
              <X className="i i-12" />
            </button>
          </div>
        ))}
        {images.length < FEEDBACK_MAX_IMAGES && (
          <button
            type="button"
            className="feedback__add"
            aria-label={t('feedback.uploadHint')}
            data-testid="settings-feedback-add-image"
            disabled={disabled}
            onClick={() => tryRunGuarded(onAdd)}
          >
            <Plus className="i i-20" />
          </button>
        )}
      </div>
      {previewed && <ImagePreview url={previewed.previewUrl} onClose={() => setPreviewedId(null)} />}
    </section>
  )
}

/**
 * Covers the page with one picture. The picture lies beside the veil, not inside it, so a click on
 * the picture does not close the preview.
 */
function ImagePreview({ url, onClose }: { url: string; onClose: () => void }) {
  const { t } = useI18n()
  const closeButton = useOpeningFocus<HTMLButtonElement>()
  // Needs no condition, as this component is mounted only while a picture is enlarged.
  useEscape(onClose)
  return (
    <PageOverlayPortal>
      <div className="feedback-preview" role="dialog" aria-modal="true" aria-label={t('feedback.imagePreview')}>
        <div className="feedback-preview__veil" aria-hidden="true" onClick={onClose} />
        <img src={url} alt="" />
        <button
          ref={closeButton}
          type="button"
          className="feedback-preview__close"
          aria-label={t('common.close')}
          onClick={onClose}
        >
          <X className="i i-20" />
        </button>
      </div>
    </PageOverlayPortal>
  )
}
