import { useEffect } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { stopAllAuditions } from '../../../library/auditions'
import { isAudioFile, isImageFile, isVideoFile } from '../../../library/material/cloud-item'
import { InspirePreviewModal } from '../../../playback/video-cover/preview-modal'
import { InspirePreviewPlayer } from '../../../playback/video-cover/preview-player'
import { displayFileName } from '../../../ui/file-names'
import { Modal } from '../../../ui/kit/modal'
import { PictureLightbox } from '../../../ui/kit/picture-lightbox'
import { useEscape } from '../../../ui/kit/use-escape'
import './file-preview.css'

interface FilePreviewProps {
  item: CloudItem | null
  onClose: () => void
}

export function FilePreview({ item, onClose }: FilePreviewProps) {
  const { t } = useI18n()
  if (!item) return null
  const { url = '', name } = item
  if (isAudioFile(item)) return <AudioPreviewModal key={item.id} item={item} onClose={onClose} />
  if (isImageFile(item)) return <PictureLightbox src={url} name={name} onClose={onClose} />
  return (
    <InspirePreviewModal
      open={isVideoFile(item) && url !== ''}
      src={url}
      title={t('mixCloud.preview.title')}
      onClose={onClose}
    />
  )
}

function AudioPreviewModal({ item: { name, folder, url }, onClose }: { item: CloudItem; onClose: () => void }) {
  const { t } = useI18n()
  useEscape(onClose)
  useEffect(stopAllAuditions, [])
  return (
    <Modal open width="520px" title={displayFileName(name, folder)} onClose={onClose}>
      {url ? (
        // Not the browser's own controls: clicked once, they keep every key to themselves, Escape too.
        <div className="drive-audio">
          <InspirePreviewPlayer src={url} open />
        </div>
      ) : (
        t('mixCloud.cannotPlay')
      )}
    </Modal>
  )
}
