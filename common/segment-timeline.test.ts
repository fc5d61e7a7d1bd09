/*
 * Pins down how a segment reads its source and how segments are laid on the frame grid. The first
 * table overrides one base request per case; the second test compares whole frames, so rounding in
 * seconds does not matter.
 */
import { expect, test } from 'vitest'
import { alignSegmentTimeline, resolveSegmentRead } from './segment-timeline'

/**
 * Two seconds from the start of a ten second source, with nothing to pad; each row changes just
 * what its case is about.
 */
const read = { seekStart: 0, requested: 2, materialDuration: 10, speed: 1, duration: 2, plannedFreeze: 0 }
test.each([
  ['short source', { seekStart: 9 }, [9, 1, 1]],
  ['seek at the very end', { seekStart: 9.95 }, [9.9, 0.1, 1.9]],
  ['double speed', { speed: 2, requested: 4, plannedFreeze: 0.5 }, [0, 4, 0.5]],
  ['unknown length', { seekStart: 20, materialDuration: 0, plannedFreeze: 0.3 }, [20, 2, 0.3]],
  ['source shorter than a read', { materialDuration: 0.04, seekStart: 3 }, [0, 0.1, 1.96]],
  ['unusable numbers', { speed: -1, requested: Number.NaN, duration: Number.NaN }, [0, 0.05, 0]],
])('%s', (_, input, [seekStart, readable, padSeconds]) => {
  const window = resolveSegmentRead({ ...read, ...input })
  expect(window.seekStart).toBeCloseTo(seekStart ?? 0)
  expect(window.readable).toBeCloseTo(readable ?? 0)
  expect(window.padSeconds).toBeCloseTo(padSeconds ?? 0)
})

test('segments lie on the frame grid and carry the next transition as their tail', () => {
  // Each tail comes from the following segment: 0.51 s is 15.3 frames and rounds up to 16, 0.01 s
  // counts as none, and the last segment has no follower.
  const segments = [0.5, 0.5, 0.51, 0.01, 0.02].map((transitionSeconds) => ({ durationSeconds: 1, transitionSeconds }))
  const frames = (seconds: number) => Math.round(seconds * 30)
  expect(alignSegmentTimeline(segments, 30).map(({ tail }) => frames(tail))).toEqual([15, 16, 0, 1, 0])

  // The first is shorter than a frame and still gets one, which pushes the second to frame 1; the
  // third keeps its own start and leaves a gap.
  const placed = [
    { timelineStart: 0, durationSeconds: 0.01 },
    { timelineStart: 0, durationSeconds: 2 },
    { timelineStart: 5, durationSeconds: 1 },
  ]
  const aligned = alignSegmentTimeline(placed, 30)
  expect(aligned.map(({ start, videoLength }) => [frames(start), frames(videoLength)])).toEqual([
    [0, 1],
    [1, 60],
    [150, 30],
  ])
})
