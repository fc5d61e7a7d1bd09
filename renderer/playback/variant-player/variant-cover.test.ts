import { expect, test } from 'vitest'
import { coverFrameTimeFor } from '../../../common/cover-frame'
import type { VariantSegment } from '../../../common/records/variant'
import { materialCoverKey, resolveVariantCover, variantCoverTime } from './variant-cover'

const segment = (fields: Partial<VariantSegment> = {}) =>
  ({ materialId: 'm1', sourceStart: 2.5, thumbnailUrl: 'thumb', ...fields }) as VariantSegment
const frames = [0, 1, 2].map((time) => ({ time, sheet: 0, x: time * 180, y: 0 }))
const sprites = { spriteIndexJson: JSON.stringify({ frames, columns: 3, rows: 1 }), previewSpriteUrl: 'sheet.webp' }

test('each variant of a material has a frame of its own, within the part that is shown', () => {
  expect(materialCoverKey('m1', 3, 2.5)).toBe(`m1|2.50|${coverFrameTimeFor(3)}`)
  expect(materialCoverKey(undefined, 3, -1)).toBe(`|0|${coverFrameTimeFor(3)}`)
  expect(variantCoverTime(0, 3, 0.15)).toBeCloseTo(0.05)
  expect(variantCoverTime(2, 3)).toBe(2 + coverFrameTimeFor(3))
})

interface Given {
  covers?: Record<string, string>
  failures?: string[]
  coverUrl?: string
  segments?: VariantSegment[]
}

test('own cover, grabbed frame, thumbnail, sprite: the first that there is', () => {
  const key = materialCoverKey('m1', 1, 2.5)
  const cover = (ready: boolean, { covers = {}, failures = [], coverUrl, segments = [segment(sprites)] }: Given = {}) =>
    resolveVariantCover(
      { index: 1, segments, coverUrl },
      {
        materialCovers: new Map(Object.entries(covers)),
        materialCoverFailures: new Set(failures),
        materialCoverReady: ready,
      },
    )
  expect(cover(false, { covers: { [key]: 'frame' }, coverUrl: 'own' }).url).toBe('own')
  expect(cover(false, { covers: { [key]: 'frame' } }).url).toBe('frame')
  expect(cover(false).sprite).toMatchObject({ backgroundImage: 'url("sheet.webp")' })
  expect(cover(true).url).toBe('thumb')
  expect(cover(true, { failures: [key] }).sprite).toBeTruthy()
  expect(cover(true, { segments: [] })).toEqual({ sprite: undefined })
})
