/*
 * Draws the three lines between the cards as focusable separators and passes pointer and key input
 * to the layout's handlers. Nothing is measured or kept here: places, sizes and limits are read
 * from `layout`, and a line moves once the layout comes back changed. The side lines share one
 * component; the timeline's line is written out, as it lies flat and can also be reset by a double
 * click.
 */
import type { KeyboardEvent, PointerEvent } from 'react'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import type { CardRects } from './card-rects'
import './card-resizers.css'
import { MIN_SIDE_WIDTH } from './measures'
import type { Side } from './side-layout'
import { timelineTopRange } from './timeline-top'
import type { PageLayout } from './use-page-layout'

const KEY_STEP = 16

/** The arrow keys that move a line; all others are left to the page. */
const nudgeByKey =
  (backKey: string, forthKey: string, nudge: (distance: number) => void) => (event: KeyboardEvent<HTMLElement>) => {
    if (event.key !== backKey && event.key !== forthKey) return
    // Without this the arrow key could also scroll the page.
    event.preventDefault()
    // The sign follows the screen: minus for left or up, plus for right or down. ArrowLeft gives
    // -16 on the right line too, although its card grows by that, so turning the distance into a
    // width is up to the handler.
    nudge(event.key === backKey ? -KEY_STEP : KEY_STEP)
  }

interface SideResizerProps {
  side: Side
  /**
   * Both lines have a place of the same shape, so the left one's type serves for either.
   */
  place: CardRects['leftResizer']
  width: number
  /**
   * The upper limit told to assistive technology; it does not itself stop a drag.
   */
  widest: number
  isDragged: boolean
  onPress: (event: PointerEvent<HTMLElement>) => void
  onNudge: (distance: number) => void
}

function SideResizer({ side, place, width, widest, isDragged, onPress, onNudge }: SideResizerProps) {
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
      tabIndex={0}
      className={classNames('mix-side-resizer', isDragged && 'is-resizing')}
      data-testid={`mix-${side}-panel-resizer`}
      data-side={side}
      data-resizing={isDragged}
      style={place}
      onPointerDown={onPress}
      onKeyDown={nudgeByKey('ArrowLeft', 'ArrowRight', onNudge)}
    />
  )
}

/** The lines between the cards, by which their sizes are changed. */
export function CardResizers({ layout }: { layout: PageLayout }) {
  const { t } = useI18n()
  const { rects, sides, dragged, handles, maxSide, timelineTop, sy } = layout
  // These limits and `timelineTop` are in the same unscaled measure, 252 to 612 at a scale of 1,
  // while `rects.timeline.top` is already scaled. The announced value must stay in the measure of
  // its limits.
  const { lowest, highest } = timelineTopRange(sy)
  // `bottom` is dropped, as it could stretch the line down over the timeline. What is left in
  // `span` is `left` with `right` or `width`, which makes the line as long as the timeline under
  // it.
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
        onNudge={(distance) => handles.nudge('left', distance)}
      />
      <SideResizer
        side="right"
        place={rects.rightResizer}
        width={sides.rightWidth}
        widest={maxSide}
        isDragged={dragged === 'right'}
        onPress={handles.dragRight}
        onNudge={(distance) => handles.nudge('right', distance)}
      />
      {/* biome-ignore lint/a11y/useSemanticElements: a rule between cards cannot be taken hold of */}
      <div
        role="separator"
        aria-orientation="horizontal"
        aria-label={t('mixEdit.aria.timelineResizer')}
        aria-valuemin={Math.round(lowest)}
        aria-valuemax={Math.round(highest)}
        aria-valuenow={Math.round(timelineTop)}
        tabIndex={0}
        className={classNames('mix-timeline-resizer', dragged === 'timeline' && 'is-resizing')}
        data-testid="timeline-height-resizer"
        style={{ top: top - 5, ...span }}
        onPointerDown={handles.dragTimeline}
        onDoubleClick={handles.resetTimeline}
        onKeyDown={nudgeByKey('ArrowUp', 'ArrowDown', (distance) => handles.nudge('timeline', distance))}
      >
        <span className="mix-timeline-resizer__heads" data-testid="timeline-height-resizer-left" />
      </div>
    </>
  )
}
