import type { PointerEvent } from 'react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import type { CardRects } from './card-rects'
import './card-resizers.css'
import { MIN_SIDE_WIDTH } from './measures'
import type { Side } from './side-layout'
import { timelineTopRange } from './timeline-top'
import type { PageLayout } from './use-page-layout'

interface SideResizerProps {
  side: Side
  place: CardRects['leftResizer']
  width: number
  widest: number
  isDragged: boolean
  onPress: (event: PointerEvent<HTMLElement>) => void
}

function SideResizer({ side, place, width, widest, isDragged, onPress }: SideResizerProps) {
  const { t } = useI18n()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule between cards cannot be taken hold of
    <div
      role="separator"
      aria-orientation="vertical"
      aria-label={t(side === 'left' ? 'mixEdit.aria.libraryResizer' : 'mixEdit.aria.settingsResizer')}
      aria-valuemin={MIN_SIDE_WIDTH}
      aria-valuemax={Math.round(widest)}
      aria-valuenow={Math.round(width)}
      tabIndex={-1}
      className={classNames('mix-side-resizer', isDragged && 'is-resizing')}
      data-testid={`mix-${side}-panel-resizer`}
      data-side={side}
      data-resizing={isDragged}
      style={place}
      onPointerDown={onPress}
    />
  )
}

/** The lines between the cards, by which their sizes are changed. */
export function CardResizers({ layout }: { layout: PageLayout }) {
  const { t } = useI18n()
  const { rects, sides, dragged, handles, maxSide, timelineTop, sy } = layout
  const { lowest, highest } = timelineTopRange(sy)
  const { top, bottom: _, ...span } = rects.timeline
  return (
    <>
      <SideResizer
        side="left"
        place={rects.leftResizer}
        width={sides.leftBackgroundWidth}
        widest={maxSide}
        isDragged={dragged === 'left'}
        onPress={handles.dragLeft}
      />
      <SideResizer
        side="right"
        place={rects.rightResizer}
        width={sides.rightWidth}
        widest={maxSide}
        isDragged={dragged === 'right'}
        onPress={handles.dragRight}
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a rule between cards cannot be taken hold of */}
      <div
        role="separator"
        aria-orientation="horizontal"
        aria-label={t('mixEdit.aria.timelineResizer')}
        aria-valuemin={Math.round(lowest)}
        aria-valuemax={Math.round(highest)}
        aria-valuenow={Math.round(timelineTop)}
        tabIndex={-1}
        className={classNames('mix-timeline-resizer', dragged === 'timeline' && 'is-resizing')}
        data-testid="timeline-height-resizer"
        style={{ top: top - 5, ...span }}
        onPointerDown={handles.dragTimeline}
        onDoubleClick={handles.resetTimeline}
      >
        <span className="mix-timeline-resizer__heads" data-testid="timeline-height-resizer-left" />
      </div>
    </>
  )
}
