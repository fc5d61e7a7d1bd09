import { AudioLines } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { ImportHoverMenu } from '../../grid/import-menu'

export interface ExtractMenuProps {
  running: boolean
  onFiles: () => void
  onFolder: () => void
  onLinks: () => void
}

export function ExtractMenu({ running, onFiles, onFolder, onLinks }: ExtractMenuProps) {
  const { t } = useI18n()
  return (
    <ImportHoverMenu
      trigger="click"
      align="right"
      disabled={running}
      triggerLabel={t('mixAudio.extractAudio')}
      testIdPrefix="mix-audio-extract"
      fileLabel={t('mixAudio.extractFiles')}
      folderLabel={t('mixAudio.extractFolder')}
      urlLabel={t('mixAudio.extractUrl')}
      onPickFiles={onFiles}
      onPickFolders={onFolder}
      onPickUrl={onLinks}
    >
      <Button
        variant="secondary"
        size="sm"
        busy={running}
        disabled={running}
        tabIndex={-1}
        data-testid="mix-audio-extract"
      >
        {!running && <AudioLines className="i i-14" />}
        {t(running ? 'mixAudio.extractRunning' : 'mixAudio.extractAudio')}
      </Button>
    </ImportHoverMenu>
  )
}
