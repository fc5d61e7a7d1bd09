import { PencilLine, Play } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { VideoFrameStill } from '../../../playback/stills/video-frame-still'
import { localizedClipLabel } from '../../../timeline/labels'
import { IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { cardPress } from '../card-press'
import { formatShotDuration, type ScriptRow } from './script-rows'

interface ScriptRowCardProps {
  row: ScriptRow
  isActive: boolean
  isLocked: boolean
  onSelect: () => void
  onPreview: () => void
  onEditLine: (index: number) => void
}

export function ScriptRowCard({ row, isActive, isLocked, onSelect, onPreview, onEditLine }: ScriptRowCardProps) {
  const { t } = useI18n()
  const title = localizedClipLabel({ name: row.title }, t)
  return (
    <div
      {...cardPress(onSelect)}
      className={classNames('mix-script-row', isActive && 'is-active')}
      data-testid={`mix-script-row-${row.id}`}
      data-active={isActive}
    >
      {row.videoUrl ? (
        <button
          type="button"
          className="mix-script-row__cover"
          aria-label={t('scriptPanel.playAria', { title })}
          data-testid={`mix-script-cover-${row.id}`}
          onClick={onSelect}
          onDoubleClick={onPreview}
        >
          <VideoFrameStill videoUrl={row.videoUrl} timeMs={row.sourceStartMs ?? 0} aspectRatio={3 / 4} />
          <span className="mix-script-row__play">
            <Play className="i i-12 i-fill" />
            {t('scriptPanel.playClip')}
          </span>
          {row.durationMs > 0 && (
            <span className="tag tag--film corner corner--br num">{formatShotDuration(row.durationMs)}</span>
          )}
        </button>
      ) : (
        <span className="mix-script-row__cover" data-testid={`mix-script-cover-empty-${row.id}`}>
          {t('scriptPanel.noCover')}
        </span>
      )}
      <div className="mix-script-row__text">
        <h4 className="cut" title={title}>
          {title}
        </h4>
        {row.lines.map((line, index) => {
          const text = line.trim()
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its place
            <p key={index} className="mix-script-row__line" data-testid={`mix-script-line-${row.id}-${index}`}>
              <span className="cut" data-instant-tip={text || undefined}>
                {text || t('scriptPanel.noLine')}
              </span>
              <IconButton
                label={t('scriptPanel.editLine')}
                disabled={isLocked}
                data-testid={`mix-script-edit-${row.id}-${index}`}
                onClick={() => {
                  onSelect()
                  onEditLine(index)
                }}
              >
                <PencilLine className="i i-14" />
              </IconButton>
            </p>
          )
        })}
      </div>
    </div>
  )
}
