/*
 * Checks the arithmetic of combinations first, then the quality of the batches drawn from them.
 * The batch tests decode the chosen indexes back into digits, so that they can compare pictures
 * and count options. The seed is fixed, so the limits are checked against the same draws on each
 * run.
 */
import { expect, test } from 'vitest'
import { chooseCombinationIndexes } from './chooser'
import { decodeCombination, encodeCombination, productOf } from './combination'

test('combinations are counted and written exactly beyond what a double holds', () => {
  // Forty radices from 3 to 9 make a product far beyond 2^53, where a double would lose the low
  // digits.
  const radices = Array.from({ length: 40 }, (_, place) => 3 + (place % 7))
  expect(productOf([10, 10, 2 ** 53 - 1, 7])).toBe(6305039478318693700n)
  const digits = radices.map((radix, place) => (place * 5) % radix)
  expect(decodeCombination(encodeCombination(digits, radices), radices)).toEqual(digits)
  // The least significant digit comes first: 1 + 2 × 3 = 7.
  expect(encodeCombination([1, 2], [3, 4])).toBe(7n)
})

const batch = (count: number, radices: number[], pictures: number) =>
  chooseCombinationIndexes(count, 'seed', radices, pictures).indexes.map((index) => decodeCombination(index, radices))

/** How much more often the commonest option of a place comes up than the rarest. */
const spread = (chosen: number[][], radices: number[]) =>
  Math.max(
    ...radices.map((radix, place) => {
      // Counting starts from zero for each option, so one that never comes up widens the spread
      // too.
      const uses = Array.from({ length: radix }, () => 0)
      for (const digits of chosen) (uses[digits[place] as number] as number)++
      return Math.max(...uses) - Math.min(...uses)
    }),
  )

/** Pairs of films that have this many slots in common. */
const pairs = (chosen: number[][], pictures: number, shared: number) =>
  chosen.flatMap((a, index) =>
    chosen.slice(0, index).filter((b) => a.slice(0, pictures).filter((digit, at) => digit === b[at]).length === shared),
  ).length

// The columns are name, radices, number of picture places and batch size. The first row asks for
// all 2 × 3 × 4 × 5 = 120 picture combinations, so each has to come exactly once.
test.each([
  ['all there are', [2, 3, 4, 5, 1, 3, 2], 4, 120],
  ['half of them', [2, 3, 4, 5, 2], 4, 60],
  ['a few of many', [...Array(30).fill(8), 3, 3, 3, 2], 30, 200],
  ['one place', [300, 2], 1, 300],
  ['no choice', [1, 1, 1], 2, 1],
])('%s: no pictures twice, every option about as often', (_, radices, pictures, count) => {
  const chosen = batch(count, radices, pictures)
  expect(new Set(chosen.map((digits) => digits.slice(0, pictures).join())).size).toBe(count)
  expect(spread(chosen, radices)).toBeLessThanOrEqual(5)
})

test('films that nearly repeat each other are rare, and a larger batch begins like a smaller one', () => {
  const chosen = batch(16, [4, 4, 4], 3)
  // At random, about 16 of the 120 pairs would share two slots.
  expect(pairs(chosen, 3, 2)).toBeLessThanOrEqual(6)
  // Holds only while the count has no influence on the random draws.
  expect(batch(30, [4, 4, 4], 3).slice(0, 16)).toEqual(chosen)
})
