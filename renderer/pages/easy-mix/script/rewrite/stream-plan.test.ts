import { expect, test } from 'vitest'
import type { TaskShot } from '../../../../../common/records/remix'
import { buildRewriteStreamPlan, rewriteStreamCharsPerSecond, rewriteStreamFrame } from './stream-plan'

const shot = (shotId: string, ...rewriteTexts: string[]) => ({ shotId, rewriteTexts }) as TaskShot

test('lines are typed shot by shot, with a pause behind each', () => {
  const shots = [shot('a', 'abc', 'de'), shot('other', 'x'), shot('b', 'f')]
  const plan = buildRewriteStreamPlan(shots, { a: ['old'], b: [] })
  expect(plan).toMatchObject({ shotIds: ['a', 'b'], totalChars: 6, totalUnits: 30, pauses: 3 })
  const at = (units: number) => {
    const { texts, activeShotId, started, done } = rewriteStreamFrame(plan, units)
    return { a: texts.get('a'), b: texts.get('b'), activeShotId, started: [...started], done }
  }
  expect(at(0)).toEqual({ a: [], b: [], activeShotId: undefined, started: [], done: false })
  expect(at(2)).toEqual({ a: ['ab'], b: [], activeShotId: 'a', started: ['a'], done: false })
  expect(at(5)).toMatchObject({ a: ['abc'], activeShotId: 'a' })
  expect(at(22)).toMatchObject({ a: ['abc', 'de'], b: ['f'], activeShotId: 'b', started: ['a', 'b'], done: false })
  expect(at(30)).toMatchObject({ b: ['f'], activeShotId: undefined, done: true })
})

test('lines that stay stand there from the beginning', () => {
  const plan = buildRewriteStreamPlan(
    [shot('a', 'old', 'new'), shot('b', 'old')],
    { a: ['old'], b: ['old'] },
    { mode: 'APPEND' },
  )
  const { texts, started } = rewriteStreamFrame(plan, 0)
  expect([texts.get('a'), texts.get('b'), [...started]]).toEqual([['old'], ['old'], ['b']])
  expect(buildRewriteStreamPlan([shot('b', 'old')], { b: ['old'] }, { mode: 'APPEND' }).totalUnits).toBe(0)
  expect(buildRewriteStreamPlan([shot('a', '')], { a: [] }).totalUnits).toBe(8)
})

test('a character is never cut in two', () => {
  const plan = buildRewriteStreamPlan([shot('a', 'a💄')], { a: [] })
  expect([1, 2, 3].map((units) => rewriteStreamFrame(plan, units).texts.get('a'))).toEqual([['a'], ['a'], ['a💄']])
})

test('short texts are not too slow, long ones not too fast', () => {
  expect([0, 42, 840, 2100].map((characters) => rewriteStreamCharsPerSecond(characters))).toEqual([260, 40, 200, 260])
})
