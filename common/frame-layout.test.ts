/*
 * Checks how a picture is fitted into a player and how the text scale follows from the player's
 * height.
 */
import { expect, test } from 'vitest'
import { FULL_FRAME_LAYOUT, fitContentRect, layoutBoxPercent, textScaleForFrame } from './frame-layout'

test('a player shows the picture whole and centred', () => {
  expect(fitContentRect({ width: 400, height: 320 }, 9 / 16)).toEqual({ left: 110, top: 0, width: 180, height: 320 })
  expect(layoutBoxPercent({ width: 400, height: 400 }, 2)).toMatchObject({
    heightPercent: 50,
    topPercent: 25,
    leftPercent: 0,
  })
  expect(layoutBoxPercent({ width: 0, height: 0 }, 9 / 16)).toEqual(FULL_FRAME_LAYOUT)
  // Height 0 gives 1 through the check for an empty box; 48 and 5000 stop at the bounds.
  const scales = [0, 48, 1920, 5000].map((height) =>
    textScaleForFrame({ width: 10 * height, height }, FULL_FRAME_LAYOUT),
  )
  expect(scales).toEqual([1, 0.1, 2, 4])
})
