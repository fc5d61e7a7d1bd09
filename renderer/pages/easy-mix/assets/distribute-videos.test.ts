/*
 * Checks how videos are spread over shots, with shuffling off so that results are fixed, and how
 * the shuffle follows a given source of chance.
 */
import { expect, test } from 'vitest'
import { distributeVideosToShots, shuffleInPlace } from './distribute-videos'

const shot = (shotId: string, sort: number, durationSeconds: number) => ({ shotId, sort, durationSeconds })
const videos = (...lengths: number[]) => lengths.map((durationSeconds) => ({ durationSeconds }))
/**
 * Listed against their `sort`, so a result that follows `sort` can be told from one that follows
 * the array.
 */
const SHOTS = [shot('b', 2, 10), shot('a', 1, 2)]

test.each([
  ['lengths match, and nobody gets a second video before all have one', SHOTS, [2, 10, 6], 'b10 a6 a2'],
  ['equal shots are served in their order', [shot('b', 2, 5), shot('a', 1, 5)], [5, 5], 'a5 b5'],
  ['nobody is left out', SHOTS, [1, 1, 1, 1, 1], 'a1 b1 a1 b1 a1'],
  ['without videos there is nothing', SHOTS, [], ''],
  ['without shots there is nothing', [], [3], ''],
])('%s', (_name, shots, lengths, expected) => {
  const targetShotIds = new Set(shots.map(({ shotId }) => shotId))
  const given = distributeVideosToShots(videos(...lengths), shots, { targetShotIds, shuffleVideos: false })
  expect(given.map(({ shotId, video }) => `${shotId}${video.durationSeconds}`).join(' ')).toBe(expected)
})

test('a shuffle goes by its source of chance', () => {
  // With 0 each step swaps the last open place with the first: 4231, 3241, 2341. With 0.999 each
  // place is swapped with itself.
  expect(shuffleInPlace([1, 2, 3, 4], () => 0)).toEqual([2, 3, 4, 1])
  expect(shuffleInPlace([1, 2, 3, 4], () => 0.999)).toEqual([1, 2, 3, 4])
})
