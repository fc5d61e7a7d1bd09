import { expect, test } from 'vitest'
import { coverFrameTimeFor } from './cover-frame'

test('neighbouring variants have different cover frames', () => {
  const times = [0, 1, 2, 3, 4, 5, 8, -3, Number.NaN].map(coverFrameTimeFor)
  expect(times).toEqual([0.45, 1.2, 1.7, 0.95, 0.2, 1.2, 1.95, 0.95, 0.45])
})
