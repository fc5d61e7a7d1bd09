import { FolderUp, Upload } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import './upload-card.css'

export interface CloudUploadCardProps {
  onPickFiles: () => void
  onPickFolders: () => void
  disabled?: boolean
  /** No folder is open: everything goes into the shared project. */
  globalMode?: boolean
  /** Files of the system are held over the page. */
  dropActive?: boolean
}

export function CloudUploadCard({
  onPickFiles,
  onPickFolders,
  disabled = false,
  globalMode = false,
  dropActive = false,
}: CloudUploadCardProps) {
  const { t } = useI18n()
  const hint = dropActive ? 'dropNow' : globalMode ? 'globalHint' : 'formatsHint'
  const run = (pick: () => void) => (event: MouseEvent) => {
    event.stopPropagation()
    pick()
  }
  return (
    <div className={classNames('drive-upload', disabled && 'is-disabled', dropActive && 'is-file-drop-hover')}>
      <button
        type="button"
        title={t('mixCloud.action.uploadFile')}
        aria-label={t('mixCloud.action.uploadFile')}
        disabled={disabled}
        onClick={run(onPickFiles)}
      >
        <Upload className="i i-24" />
        <span className="drive-upload__label">{t('mixCloud.action.uploadFile')}</span>
        <small>{t(`mixCloud.uploadCard.${hint}`)}</small>
      </button>
      <button
        type="button"
        title={t('mixCloud.action.uploadFolder')}
        aria-label={t('mixCloud.action.uploadFolder')}
        disabled={disabled}
        onClick={run(onPickFolders)}
      >
        <FolderUp className="i" />
        {t('mixCloud.action.uploadFolder')}
      </button>
    </div>
  )
}
