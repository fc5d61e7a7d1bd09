import { useLayoutEffect, useRef } from 'react'
import { useI18n } from '../../../../i18n/locale'
import type { StoryboardSubtitleRow } from '../../../../model/variants/subtitle-rows'

interface ShotAnchorsProps {
  rows: readonly StoryboardSubtitleRow[]
  shownId: string
  onChoose: (slotId: string) => void
}

/** The shots beside their subtitles; the shown one stays in sight while the film plays. */
export function ShotAnchors({ rows, shownId, onChoose }: ShotAnchorsProps) {
  const { t } = useI18n()
  const list = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each shot that is shown
  useLayoutEffect(() => {
    const column = list.current
    const anchor = column?.querySelector<HTMLElement>('[aria-selected="true"]')
    if (!column || !anchor) return
    // Not `scrollIntoView`, which would also move the sliding panes around it.
    const top = anchor.offsetTop - column.offsetTop
    if (top < column.scrollTop) column.scrollTop = top
    else if (top + anchor.offsetHeight > column.scrollTop + column.clientHeight)
      column.scrollTop = top + anchor.offsetHeight - column.clientHeight
  }, [shownId])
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
