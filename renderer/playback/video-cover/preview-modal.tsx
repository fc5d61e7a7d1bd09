import { X } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { Modal } from '../../ui/kit/modal'
import { useEscape } from '../../ui/kit/use-escape'
import { InspirePreviewPlayer } from './preview-player'

export interface InspirePreviewModalProps {
  open: boolean
  src: string
  title?: string
  onClose: () => void
  testId?: string
}

export function InspirePreviewModal({ open, src, title, onClose, testId }: InspirePreviewModalProps) {
  const { t } = useI18n()
  return (
    <Modal
      open={open}
      title={title || t('inspireCover.previewTitle')}
      hideHeader
      appearance="dark"
      width="560px"
      panelClassName="home-inspire-preview-modal"
      onClose={onClose}
    >
      <button type="button" className="home-inspire-preview__close" aria-label={t('common.close')} onClick={onClose}>
        <X className="i i-18" />
      </button>
      <div data-testid={testId}>
        <InspirePreviewPlayer src={src} open={open} />
      </div>
      <EscapeKey onPress={onClose} />
    </Modal>
  )
}

/** Listens only while the preview is open. */
function EscapeKey({ onPress }: { onPress: () => void }) {
  useEscape(onPress)
  return null
}
