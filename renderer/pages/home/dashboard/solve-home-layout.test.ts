import { expect, test } from 'vitest'
import { type HomeLayoutInput, solveHomeLayout } from './solve-home-layout'

const LARGE_WINDOW: HomeLayoutInput = {
  height: 1362,
  windowHeight: 1400,
  windowWidth: 2560,
  contentW: 2280,
  createFixed: 270,
  inspireHeaderH: 46,
  recentHeaderH: 46,
  inspireCount: 9,
  recentCount: 500,
  allowInspireWrap: false,
}
const solve = (change: Partial<HomeLayoutInput>) => solveHomeLayout({ ...LARGE_WINDOW, ...change })

test.each([
  [1200, { pagePt: 26, titleGap: 30, featureMinH: 128 }],
  [1080, { pagePt: 26, titleGap: 30, featureMinH: 128 }],
  [700, { pagePt: 18, titleGap: 22, featureMinH: 80 }],
  [640, { pagePt: 18, titleGap: 22, featureMinH: 100 }],
  [Number.NaN, { pagePt: 18, titleGap: 22, featureMinH: 100 }],
])('spacings of a page %i px high', (height, expected) => {
  expect(solve({ height })).toMatchObject(expected)
})

test('a large window shows every sample in one row, and both strips fit below each other', () => {
  const { inspireCount, inspireThumbW, inspireGap, recentThumbH, inspireThumbH, fillH, strip } = solve({})
  expect(inspireCount).toBe(9)
  expect(strip.stripCount).toBe(9)
  expect(9 * inspireThumbW + 8 * inspireGap).toBeLessThanOrEqual(2280)
  expect(recentThumbH + inspireThumbH).toBeLessThanOrEqual(fillH)
})

test('cards that may wrap keep their size, and a row takes as many as fit', () => {
  const wrapped = { allowInspireWrap: true, height: 1000, windowWidth: 1280, contentW: 994 }
  expect(solve(wrapped)).toMatchObject({
    inspireThumbW: 160,
    inspireThumbH: 195,
    recentThumbH: 230,
    inspireCount: 5,
    strip: { stripCount: 5 },
  })
  expect(solve({ ...wrapped, recentCount: 1 }).strip.stripCount).toBe(1)
  expect(solve({ ...wrapped, recentCount: 0 }).strip.stripCount).toBe(5)
})

test('no window makes cards overlap or vanish', () => {
  for (let height = 200; height <= 2200; height += 50)
    for (let contentW = 100; contentW <= 3600; contentW += 100)
      for (const allowInspireWrap of [false, true]) {
        const solution = solve({ height, contentW, windowWidth: contentW + 332, allowInspireWrap })
        const { inspireCount, inspireThumbW, inspireGap } = solution
        expect(inspireThumbW).toBeGreaterThanOrEqual(88)
        if (inspireCount > 1)
          expect(inspireCount * inspireThumbW + (inspireCount - 1) * inspireGap).toBeLessThanOrEqual(contentW)
      }
})
