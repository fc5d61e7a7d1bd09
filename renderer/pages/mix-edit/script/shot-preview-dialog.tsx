import { X } from 'lucide-react'
import { twoDigits } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import { SplitSegmentPlayer } from '../../../playback/stills/split-segment-player'
import { localizedClipLabel } from '../../../timeline/labels'
import { IconButton } from '../../../ui/kit/button'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { useEscape } from '../../../ui/kit/use-escape'
import type { ScriptRow } from './script-rows'

interface ShotPreviewDialogProps {
  row: ScriptRow
  index: number
  onClose: () => void
}

/** The shot's stretch of the source video. */
export function ShotPreviewDialog({ row, index, onClose }: ShotPreviewDialogProps) {
  const { t } = useI18n()
  useEscape(onClose)
  const title = localizedClipLabel({ name: row.title }, t) || t('scriptPanel.shotFallback')
  const startMs = row.sourceStartMs ?? 0
  return (
    <PageOverlayPortal>
      <div className="ui-modal ui-modal--dark" data-testid="mix-script-preview-overlay">
        <div className="ui-modal__backdrop" aria-hidden="true" onClick={onClose} />
        <div className="ui-modal__panel mix-script-preview" role="dialog" aria-modal="true" aria-label={title}>
          <header className="mix-script-preview__bar">
            <span className="cut">
              {twoDigits(index + 1)} · {title}
            </span>
            <IconButton label={t('common.close')} data-testid="mix-script-preview-close" onClick={onClose}>
              <X className="i" />
            </IconButton>
          </header>
          <SplitSegmentPlayer
            label={title}
            videoUrl={row.videoUrl}
            spriteUrl={row.spriteUrl}
            indexJson={row.indexJson}
            startMs={startMs}
            endMs={row.sourceEndMs ?? startMs + row.durationMs}
          />
        </div>
      </div>
    </PageOverlayPortal>
  )
}
