/*
 * Draws one picture as a dialog in the overlay of the surrounding page, and nothing while the
 * address is null, undefined or empty. The open state lives in the address alone: closing calls
 * onClose, and the picture stays until the caller clears src.
 */
import { X } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { PageOverlayPortal } from './page-overlay'
import { useEscape } from './use-escape'
import { useOpeningFocus } from './use-opening-focus'

export interface PictureLightboxProps {
  /** Nothing is shown without an address. */
  src: string | null | undefined
  /**
   * Becomes the picture's alternative text; the dialog itself is named by a translated label.
   */
  name: string
  onClose: () => void
}

/** One picture over the whole page. A click beside it closes. */
export const PictureLightbox = ({ src, ...rest }: PictureLightboxProps) =>
  src ? (
    <PageOverlayPortal>
      <OpenLightbox src={src} {...rest} />
    </PageOverlayPortal>
  ) : null

/**
 * Kept apart so that its hooks start when a picture opens and end when it closes.
 */
function OpenLightbox({ src, name, onClose }: PictureLightboxProps & { src: string }) {
  const { t } = useI18n()
  const close = useOpeningFocus<HTMLButtonElement>()
  useEscape(onClose)
  return (
    <div className="lightbox ui-dark" role="dialog" aria-modal="true" aria-label={t('previewPanel.zoom')}>
      <div className="lightbox__veil" aria-hidden="true" onClick={onClose} />
      <img src={src} alt={name} draggable={false} />
      <button ref={close} type="button" className="lightbox__close" aria-label={t('common.close')} onClick={onClose}>
        <X className="i i-20" />
      </button>
    </div>
  )
}
