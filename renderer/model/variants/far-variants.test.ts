/*
 * Checks how shiftFarVariants moves segments, first with spare source behind them and then
 * without. The batches go through deepFreeze, since the function has to return copies.
 */
import { expect, test } from 'vitest'
import type { PreviewVariant, VariantSegment } from '../../../common/records/variant'
import { deepFreeze } from '../testing/freeze'
import { shiftFarVariants } from './far-variants'

/**
 * At speed 0.5 the 4 seconds shown use 2 seconds of source, from 1 to 3.
 */
const segment: VariantSegment = {
  ...{ materialId: '', url: '', storyboardClipId: '', durationSeconds: 4, sourceStart: 1, playbackSpeed: 0.5 },
  ...{ speed: 0.5, sourceDuration: 2, muted: false, volume: 100, timelineStart: 0, transitionSeconds: 0 },
}
const batch = (count: number, fields: Partial<VariantSegment>) =>
  deepFreeze(
    Array.from({ length: count }, (_, index) => ({
      ...{ id: '', index: index + 1, durationSeconds: 4, textClips: [], segments: [{ ...segment, ...fields }] },
      combination: { videoIndexes: [], voiceIndexes: [], bgmIndex: 0 },
    })),
  ) as PreviewVariant[]

test('only the variants behind the 150th begin later in their sources', () => {
  const small = batch(150, { sourceTotalSeconds: 9 })
  expect(shiftFarVariants(small)).toBe(small)
  const shifted = shiftFarVariants(batch(152, { sourceTotalSeconds: 9 }))
  // Of 9 source seconds 6 are spare. Places 150 and 151 take shifts 0.2 and 0.4, halved by the
  // speed to 0.1 and 0.2.
  expect(shifted.slice(149).map(({ segments }) => segments[0]?.sourceStart)).toEqual([1, 1.1, 1.2])
  expect(shifted[150]?.segments[0]).toMatchObject({ durationSeconds: 4, sourceDuration: 2 })
})

test.each([
  [
    'without room behind it keeps its length and holds its last frame',
    {},
    { sourceStart: 1.1, freezeSeconds: 0.2, sourceDuration: 1.9 },
  ],
  ['that is held already is held longer', { freezeSeconds: 1 }, { freezeSeconds: 1.2 }],
  ['too short for that stays', { durationSeconds: 0.32 }, { sourceStart: 1, sourceDuration: 2 }],
])('a segment %s', (_, fields, expected) => {
  // Place 150 has shift 0.2. The 0.32 second segment could give up just 0.02, less than the
  // shortest trim of 0.05, so it stays.
  const last = shiftFarVariants(batch(151, fields)).at(-1)?.segments[0]
  expect(last).toMatchObject({ durationSeconds: 4, ...fields, ...expected })
})
