import { expect, test } from 'vitest'
import {
  ASPECT_PRESETS,
  clampExportBitrate,
  clampExportFps,
  EXPORT_RESOLUTION_OPTIONS,
  exportFrameSize,
  resolveExportContentMetrics,
} from './export-settings'

test('frame rates and bitrates are brought into range', () => {
  expect([24, 40, 45, 55, 59.94, 120, Number.NaN].map(clampExportFps)).toEqual([30, 30, 50, 50, 60, 60, 30])
  const bitrates = [0, -5, Number.NaN, 0.4, 999.6, 8000.4, 250000].map(clampExportBitrate)
  expect(bitrates).toEqual([15000, 15000, 15000, 1000, 1000, 8000, 100000])
})

test('every choice gives a frame that H.264 takes', () => {
  const sizes = ASPECT_PRESETS.flatMap((aspect) =>
    EXPORT_RESOLUTION_OPTIONS.map((option) => exportFrameSize({ ratio: aspect.id, resolution: option.id })),
  )
  expect(sizes.filter(({ width, height }) => width % 2 || height % 2)).toEqual([])
  expect(exportFrameSize({ ratio: '9:16', resolution: '1080p' })).toEqual({ width: 1080, height: 1920 })
  expect(exportFrameSize({ ratio: '16:9', resolution: '2k' })).toEqual({ width: 2560, height: 1440 })
  expect(exportFrameSize({ ratio: '', resolution: '' })).toEqual({ width: 1080, height: 1920 })
})

test.each([
  [1080, 1920, [2, 1080, 0]],
  [720, 1280, [4 / 3, 720, 0]],
  [1920, 1080, [1.125, 608, 656]],
  [1080, 1080, [1.125, 608, 236]],
])('the design frame in %d x %d', (width, height, [scale, contentWidth, leftOffset]) => {
  expect(resolveExportContentMetrics({ width, height })).toEqual({ scale, contentWidth, leftOffset })
})
