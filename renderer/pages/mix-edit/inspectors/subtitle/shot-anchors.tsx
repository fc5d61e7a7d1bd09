import { useI18n } from '../../../../i18n/locale'
import type { StoryboardSubtitleRow } from '../../../../model/variants/subtitle-rows'
import { useKeptInSight } from '../use-kept-in-sight'

interface ShotAnchorsProps {
  rows: readonly StoryboardSubtitleRow[]
  shownId: string
  onChoose: (slotId: string) => void
}

/** The shots beside their subtitles; the shown one stays in sight while the film plays. */
export function ShotAnchors({ rows, shownId, onChoose }: ShotAnchorsProps) {
  const { t } = useI18n()
  const list = useKeptInSight<HTMLDivElement>(shownId, '[aria-selected="true"]')
  return (
    <div ref={list} className="subtitle-anchors scroll" role="tablist" aria-label={t('subtitlePanel.anchorAria')}>
      {rows.map(({ storyboardClipId, index, label }) => (
        <button
          key={storyboardClipId}
          type="button"
          role="tab"
          aria-selected={storyboardClipId === shownId}
          data-storyboard-clip-id={storyboardClipId}
          data-testid={`mix-subtitle-anchor-${index}`}
          onClick={() => onChoose(storyboardClipId)}
        >
          {label}
        </button>
      ))}
    </div>
  )
}
