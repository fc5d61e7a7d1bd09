import { expect, test } from 'vitest'
import { sliderValueToSpeed, speedToSliderValue } from './speed'

test.each([
  [0, 0.25],
  [20, 0.55],
  [40, 0.85],
  [50, 1],
  [60, 1.4],
  [75, 2],
  [90, 2.6],
  [100, 3],
])('slider %i plays at %f', (slider, speed) => {
  expect(sliderValueToSpeed(slider)).toBeCloseTo(speed)
  expect(speedToSliderValue(speed)).toBeCloseTo(slider)
})
