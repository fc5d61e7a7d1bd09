/*
 * Covers how stored transitions are read, how their FFmpeg names are found and how times land on
 * frames. The expected times are written as frame counts and compared with a tolerance, since the
 * results are fractions of a second.
 */
import { expect, test } from 'vitest'
import { normalizeTransition, snapSecondsToFrame, transitionFfmpegName } from './transitions'

test.each([
  [{ type: 'zoom' }, undefined],
  [
    { type: 'fade', durationSeconds: 5 },
    { type: 'fade', durationSeconds: 2 },
  ],
  [{ type: 'dissolve' }, { type: 'dissolve', durationSeconds: 0.5 }],
  [
    { type: 'slideup', durationSeconds: 0 },
    { type: 'slideup', durationSeconds: 0.1 },
  ],
  ['fade', undefined],
  [null, undefined],
])('the transition %j reads as %j', (stored, transition) => expect(normalizeTransition(stored)).toEqual(transition))

test('FFmpeg fades where it knows no other name', () => {
  expect(['wipeleft', 'zoomin', undefined].map(transitionFfmpegName)).toEqual(['wipeleft', 'fade', 'fade'])
})

// 0.05 s at 30 fps is 1.5 frames, which both modes take to 2. A rate of 0 counts as 30.
test.each([
  [1.01, 30, 'round', 30],
  [0.05, 30, 'round', 2],
  [0.05, 30, 'ceil', 2],
  [9.000000000000002 / 30, 30, 'ceil', 9],
  [-1, 30, 'round', 0],
  [0.5, 0, 'round', 15],
] as const)('%d s at %d fps (%s) are %d frames', (seconds, fps, mode, frames) => {
  expect(snapSecondsToFrame(seconds, fps, mode)).toBeCloseTo(frames / (fps || 30), 9)
})
