import { Plus } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { EmptyState } from '../../ui/kit/states'
import './import-guide-card.css'
import { ImportHoverMenu } from './import-menu'

interface ImportGuideCardProps {
  onPickFiles: () => void
  onPickFolders: () => void
  hintPrefix: string
  hintAccent?: string
}

/** Fills an empty grid and takes the first files. */
export function ImportGuideCard({ onPickFiles, onPickFolders, hintPrefix, hintAccent }: ImportGuideCardProps) {
  const { t } = useI18n()
  const title = (
    <span className="import-guide__action">
      <Plus className="i" />
      {t('importHoverMenu.trigger')}
    </span>
  )
  const hint = (
    <>
      {hintPrefix}
      {hintAccent && <span className="import-guide__accent">{hintAccent}</span>}
    </>
  )
  return (
    <div className="import-guide" data-testid="mix-import-guide">
      <ImportHoverMenu
        trigger="click"
        align="left"
        className="import-guide__button"
        onPickFiles={onPickFiles}
        onPickFolders={onPickFolders}
      >
        <EmptyState title={title} hint={hint} />
      </ImportHoverMenu>
    </div>
  )
}
