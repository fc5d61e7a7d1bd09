/*
 * Pins the rail's scroll position and the choice of the spoken character, using three characters
 * of 100 ms each.
 */
import { expect, test } from 'vitest'
import { railScrollLeftForTime } from './rail-scroll'
import { spokenChar } from './rail-text'

const chars = [
  { char: '一', beginMs: 100, endMs: 200 },
  { char: '二', beginMs: 200, endMs: 300 },
  { char: '三', beginMs: 300, endMs: 400 },
]

test('the spoken character travels under the middle of the rail', () => {
  // Half the view, 100, comes off each point: 150 ms is halfway from centre 200 to 220, so 210
  // gives 110.
  const scroll = (timeMs: number) => railScrollLeftForTime(chars, timeMs, [200, 220, 240], 200)
  expect([0, 100, 150, 200, 390, 500].map(scroll)).toEqual([100, 100, 110, 120, 140, 140])
  expect(railScrollLeftForTime(chars, 0, [20, 40, 60], 200)).toBe(0)
  expect([spokenChar(chars, 50), spokenChar(chars, 250), spokenChar(chars, 350, 0, 2)]).toEqual([-1, 1, 1])
})
