/*
 * Checks the arithmetic of the layout without rendering a page: column widths, places of the
 * preview, the range of the timeline's line and the switching of modes. The functions are called
 * directly with a scale, where 1 stands for a window 1600 wide, and with the deltas by which the
 * sides differ from their design widths.
 */
import { expect, test } from 'vitest'
import { placementAfter, previewPlacement, widestSide } from './preview-placement'
import { deltasOf, dragSide, INITIAL_DELTAS, type SideDeltas, type SideLayout, sideLayout } from './side-layout'
import { clampTimelineTop, timelineTopRange, topRowHeight } from './timeline-top'

const widths = ({ leftBackgroundWidth, middleWidth, rightWidth }: SideLayout) =>
  [leftBackgroundWidth, middleWidth, rightWidth].map(Math.round)

test('at design size the cards stand where they were drawn', () => {
  // The columns follow each other with gaps of 8: 8 + 525 + 8 = 541, and 541 + 607 + 8 = 1156. The
  // last one ends at 1592, which leaves 8 of the 1600.
  const layout = sideLayout(1, INITIAL_DELTAS)
  expect([layout.leftLeft, layout.middleLeft, layout.rightLeft, ...widths(layout)]).toEqual([
    8, 541, 1156, 525, 607, 436,
  ])
  // A timeline at 586 gives a row of 574, with 4 above it and 8 below.
  const input = { sideLayout: layout, topRowHeight: topRowHeight(586, 1), pageHeight: 1000 }
  expect(previewPlacement({ ...input, mode: 'half' })).toMatchObject({ left: 541, top: 4, width: 607, height: 574 })
  expect(previewPlacement({ ...input, mode: 'floating' })).toMatchObject({
    left: 557,
    top: 12,
    width: 364,
    height: 691,
  })
  // The preview now runs from 4 to 992, and the timeline starts at 1156, under the right column.
  expect(previewPlacement({ ...input, mode: 'left' })).toMatchObject({
    ...{ left: 541, width: 607, height: 988 },
    timelineInset: { left: 1156, right: 8 },
  })
  expect(previewPlacement({ ...input, mode: 'full' }).timelineInset).toEqual({ left: 8, width: 525 })
})

test('in every window the columns fit, and none is too narrow to use', () => {
  for (const width of [1280, 1366, 1440, 1600, 1920, 2560]) {
    const sx = width / 1600
    // The deltas of 2000 either way are more than fits, so the limits have to cut them.
    for (const left of [-2000, -300, 0, 300, 2000]) {
      for (const right of [-2000, 0, 176, 600, 2000]) {
        const layout = sideLayout(sx, { left, right })
        const [leftWidth = 0, middle = 0, rightWidth = 0] = widths(layout)
        expect(Math.min(leftWidth, rightWidth)).toBeGreaterThanOrEqual(320)
        expect(middle).toBeGreaterThanOrEqual(398)
        expect(layout.rightLeft + rightWidth).toBeLessThanOrEqual(width - 7)
      }
    }
  }
})

test('a column that is dragged pushes the middle one, then the other side, and gives nothing back', () => {
  // Carried from one drag to the next, so each starts from the layout the last one left, while its
  // distance still counts from the origin 0.
  let deltas: SideDeltas = INITIAL_DELTAS
  const drag = (distance: number) => {
    const layout = sideLayout(1, deltas)
    deltas = dragSide(1, layout, { side: 'left', originDelta: 0, distance })
    return widths(sideLayout(1, deltas))
  }
  // The widths add up to 1568 each time. At 300 the middle stops at 398 and the right gives 91; at
  // 900 the right stops at 320. Back at 0 the left has its 525 again, but the right stays at 320
  // and the middle gets the 116 it lost.
  expect(drag(100)).toEqual([625, 507, 436])
  expect(drag(300)).toEqual([825, 398, 345])
  expect(drag(900)).toEqual([850, 398, 320])
  expect(drag(0)).toEqual([525, 723, 320])
})

test('beside a preview of full height a side may take the whole width; back in the row it is cut again', () => {
  const wide = deltasOf(1.6, 320, 1600)
  // Both calls take the same deltas and differ just in the widest side allowed, so the cut to 1080
  // does not overwrite the wish for 1600.
  expect(widths(sideLayout(1.6, wide, widestSide('full', 1.6)))[2]).toBe(1600)
  expect(widths(sideLayout(1.6, wide, widestSide('half', 1.6)))[2]).toBe(1080)
})

test('the line above the timeline leaves room on both sides of it', () => {
  expect(timelineTopRange(1)).toEqual({ lowest: 252, highest: 612 })
  expect(timelineTopRange(0.722).highest).toBe(586)
  // 0 is raised to the lowest top, 900 lowered to the highest, and 400 lies between them and
  // stays.
  expect([0, 400, 900].map((top) => clampTimelineTop(top, 1))).toEqual([252, 400, 612])
})

test('the buttons of the preview switch its placement, two of them back and forth', () => {
  // The first argument is the placement now, the second the button pressed. Pressing 'full' again
  // leads to 'left', while 'left' stays where it is.
  expect(placementAfter('half', 'full')).toBe('full')
  expect(placementAfter('full', 'full')).toBe('left')
  expect(placementAfter('floating', 'floating')).toBe('half')
  expect(placementAfter('left', 'left')).toBe('left')
})
