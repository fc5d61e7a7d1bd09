/*
 * Holds what the user changed about the page and derives every rectangle from it in one direction:
 * scale and deltas give the columns, these and the top row give the preview's placement, and all
 * of them give the card rects. Two effects write the limited values back into the state, so that
 * the next change starts from what is shown. The handles read current values through `latest` when
 * they are called, not those of the render in which they were made.
 */
import {
  type PointerEvent,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { clamp } from '../../../../common/numbers'
import { DesignScaleContext } from '../../../ui/design-scale'
import { startPointerDrag } from '../../../ui/kit/pointer-drag'
import { useLatest } from '../../../ui/use-latest'
import { cardRects } from './card-rects'
import { EDITOR_DESIGN_HEIGHT, EDITOR_DESIGN_WIDTH, type Rect } from './measures'
import { type PreviewLayoutMode, placementAfter, previewPlacement, widestSide } from './preview-placement'
import { deltasOf, dragSide, INITIAL_DELTAS, type Side, sideLayout } from './side-layout'
import { clampTimelineTop, DEFAULT_TIMELINE_TOP, topRowHeight, usableScale } from './timeline-top'

export type PageLayout = ReturnType<typeof usePageLayout>

type Dragged = Side | 'timeline' | 'preview'

/** Where everything on the page stands, and the handles that move it. Lives as long as the page. */
export function usePageLayout() {
  const { sx, sy } = useContext(DesignScaleContext)
  const [deltas, setDeltas] = useState(INITIAL_DELTAS)
  const [wantedTop, setTimelineTop] = useState(DEFAULT_TIMELINE_TOP)
  const [mode, setMode] = useState<PreviewLayoutMode>('half')
  const [areControlsCollapsed, setControlsCollapsed] = useState(false)
  const [floatPos, setFloatPos] = useState<Pick<Rect, 'left' | 'top'>>()
  const [dragged, setDragged] = useState<Dragged>()
  const endDrag = useRef<() => void>(undefined)
  // Ends a drag that is still going when the page unmounts.
  useEffect(() => () => endDrag.current?.(), [])

  const timelineTop = clampTimelineTop(wantedTop, sy)
  // The limited line replaces the wanted one for good: 255 is allowed at a scale of 1, but at 0.5
  // the lowest is 240 + 12 / 0.5 = 264, and the line stays at 264 when the window grows again.
  useEffect(() => setTimelineTop(timelineTop), [timelineTop])

  // Depends on the mode: in a wide window a column dragged past 1080 px under 'left' or 'full'
  // shrinks when the mode changes to 'half'.
  const maxSide = widestSide(mode, sx)
  const sides = useMemo(() => sideLayout(sx, deltas, maxSide), [sx, deltas, maxSide])
  const { leftBackgroundWidth, rightWidth } = sides
  // The width that a column got is what the next change of the window starts from.
  useLayoutEffect(() => {
    // At a scale of 0.7 the right column wants 182 + 176 = 358 px but gets 322.5, so its delta
    // becomes 140.5. Returning `stored` itself for less than half a pixel keeps the state
    // unchanged.
    const shown = deltasOf(sx, leftBackgroundWidth, rightWidth)
    setDeltas((stored) => {
      const isSame = Math.abs(shown.left - stored.left) < 0.5 && Math.abs(shown.right - stored.right) < 0.5
      return isSame ? stored : shown
    })
  }, [sx, leftBackgroundWidth, rightWidth])

  const topRow = topRowHeight(timelineTop, sy)
  const pageHeight = EDITOR_DESIGN_HEIGHT * sy
  const placement = useMemo(
    () => previewPlacement({ mode, floatPos, sideLayout: sides, topRowHeight: topRow, pageHeight }),
    [mode, floatPos, sides, topRow, pageHeight],
  )
  const rects = useMemo(
    () => cardRects({ mode, sides, topRow, pageHeight, placement, timelineTop, sy }),
    [mode, sides, topRow, pageHeight, placement, timelineTop, sy],
  )
  const latest = useLatest({ sx, sy, deltas, sides, maxSide, timelineTop, placement, pageHeight })

  const begin = useCallback(
    (event: PointerEvent<HTMLElement>, what: Dragged, move: (across: number, down: number) => void) => {
      if (event.button !== 0) return
      // Comes before `setDragged`: an old drag that reports its end now must not clear the mark of
      // the new one.
      endDrag.current?.()
      setDragged(what)
      endDrag.current = startPointerDrag(event, { onMove: move, onEnd: () => setDragged(undefined) })
    },
    [],
  )

  const handles = useMemo(() => {
    // Moving 10 px to the right lowers either delta by 10: the left column, base minus delta, gets
    // wider and the right one, base plus delta, narrower.
    const moveSide = (side: Side, originDelta: number, distance: number) => {
      const { sx, sides, maxSide } = latest.current
      setDeltas(dragSide(sx, sides, { side, originDelta, distance }, maxSide))
    }
    const dragSideFrom = (side: Side) => (event: PointerEvent<HTMLElement>) => {
      // Taken once, at the press, because `distance` is the whole way from there and not a step.
      const originDelta = latest.current.deltas[side]
      begin(event, side, (distance) => moveSide(side, originDelta, distance))
    }
    return {
      /** By keyboard: a line goes this many pixels to the right, or down. */
      nudge(line: Side | 'timeline', distance: number) {
        const { sy, timelineTop, deltas } = latest.current
        if (line === 'timeline') setTimelineTop(clampTimelineTop(timelineTop + distance / usableScale(sy), sy))
        else moveSide(line, deltas[line], distance)
      },
      dragLeft: dragSideFrom('left'),
      dragRight: dragSideFrom('right'),
      dragTimeline(event: PointerEvent<HTMLElement>) {
        const origin = latest.current.timelineTop
        begin(event, 'timeline', (_across, down) => {
          const { sy } = latest.current
          setTimelineTop(clampTimelineTop(origin + down / usableScale(sy), sy))
        })
      },
      resetTimeline: () => setTimelineTop(DEFAULT_TIMELINE_TOP),
      dragPreview(event: PointerEvent<HTMLElement>) {
        const origin = latest.current.placement
        begin(event, 'preview', (across, down) => {
          // Sideways the full width has to fit, but downwards only the header: on a page 700 px
          // high with a header of 44 the top may reach 656.
          const { placement, pageHeight, sx } = latest.current
          // The header stays within reach.
          setFloatPos({
            left: clamp(origin.left + across, 0, Math.max(0, EDITOR_DESIGN_WIDTH * sx - placement.width)),
            top: clamp(origin.top + down, 0, Math.max(0, pageHeight - placement.headerHeight)),
          })
        })
      },
      // Needs the updater form, since the handles are built without `mode` among their
      // dependencies.
      place: (pressed: PreviewLayoutMode) => setMode((current) => placementAfter(current, pressed)),
      toggleControls: () => setControlsCollapsed((isCollapsed) => !isCollapsed),
    }
  }, [begin, latest])

  return {
    sy,
    mode,
    areControlsCollapsed,
    dragged,
    timelineTop,
    sides,
    maxSide,
    placement,
    rects,
    handles,
  }
}
