import { expect, test } from 'vitest'
import {
  clampTransformField,
  highlightsLinear,
  isDefaultVideoTransform,
  normalizeCompositeVideoTransform,
  normalizeRotationDegrees,
  normalizeVideoAdjust,
  normalizeVideoTransform,
  videoAdjustOrNone,
  videoAdjustOverlays,
  videoAdjustPreviewCss,
  videoAdjustTone,
  videoTransformOrNone,
} from './video-look'

test('stored adjustments are rounded and bounded, neutral ones left out', () => {
  const stored = {
    brightness: 12.6,
    contrast: 80,
    tint: '5' as never,
    highlights: -70,
    light: Number.NaN,
    sharpen: -0.2,
  }
  const normal = { ...normalizeVideoAdjust(null), brightness: 13, contrast: 50, highlights: -50 }
  expect(normalizeVideoAdjust(stored)).toEqual(normal)
  expect(videoAdjustOrNone(stored)).toEqual(normal)
  expect(videoAdjustOrNone({ tint: 0.3 })).toBeUndefined()
})

test('tone and highlights', () => {
  const tone = { gain: 1.375, contrast: 0.5, saturation: 0.5 }
  expect(videoAdjustTone({ brightness: 50, light: 50, contrast: -80, saturation: -50 })).toEqual(tone)
  expect(highlightsLinear({ highlights: 50 })).toEqual({ scale: expect.closeTo(0.82), offset: expect.closeTo(45.9) })
  expect(highlightsLinear({ highlights: -25 })).toEqual({ scale: expect.closeTo(0.91), offset: 0 })
  expect(highlightsLinear({ highlights: 0 })).toEqual({ scale: 1, offset: 0 })
})

test('colour layers and the CSS that shows them', () => {
  const overlays = videoAdjustOverlays({ highlights: -25, temperature: 50 })
  expect(overlays).toEqual([
    { color: 'rgb(255, 180, 90)', hex: '0xFFB45A', composite: 'soft-light', alpha: 0.28 },
    { color: 'rgb(0, 0, 0)', hex: '0x000000', composite: 'multiply', alpha: 0.09 },
  ])
  const css = videoAdjustPreviewCss({ highlights: -25, temperature: 50, brightness: 10, saturation: -50 })
  expect(css).toEqual({ filter: 'brightness(1.050) saturate(0.500)', overlays })
  expect(videoAdjustPreviewCss({ brightness: 10, light: -20 })).toEqual({ filter: '', overlays: [] })
})

test.each([
  [270, -90],
  [-180, 180],
  [540, 180],
  [-190, 170],
  [Number.NaN, 0],
])('%d degrees are %d', (degrees, normal) => expect(normalizeRotationDegrees(degrees)).toBe(normal))

test('transforms', () => {
  const stored = { scale: 1000, x: -80, rotation: 270 }
  const normal = { scale: 400, x: -50, y: 0, opacity: 100, rotation: -90 }
  expect(normalizeVideoTransform(stored)).toEqual(normal)
  expect(normalizeCompositeVideoTransform(stored)).toEqual(normal)
  expect(normalizeCompositeVideoTransform(undefined)).toMatchObject({ scale: 200 / 3, opacity: 100 })
  expect(normalizeVideoTransform({ scale: null as never, y: '12' as never })).toMatchObject({ scale: 100, y: 12 })
  expect(isDefaultVideoTransform({ scale: 100 })).toBe(false)
  expect(videoTransformOrNone({ scale: 100, rotation: 360 })).toBeUndefined()
})

test.each([
  ['scale', 3, 10],
  ['x', 12.4, 12],
  ['opacity', Number.NaN, 100],
  ['rotation', -179.7, 180],
] as const)('the %s %d is stored as %d', (field, value, stored) =>
  expect(clampTransformField(field, value)).toBe(stored),
)
