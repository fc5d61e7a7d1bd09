import { expect, test } from 'vitest'
import type { TaskShot } from '../../../../common/records/remix'
import {
  insertShotBehind,
  moveShot,
  newShotAfter,
  orderLike,
  removeShotIntoNeighbour,
  restoreOriginalLines,
  withLines,
} from './change-shots'

const shot = (
  shotId: string,
  sort: number,
  startMs: number,
  endMs: number,
  more: Partial<TaskShot> = {},
): TaskShot => ({
  shotId,
  sort,
  shotName: `分镜${sort}`,
  sceneDesc: '',
  startMs,
  endMs,
  suggestedDurationMs: endMs - startMs,
  scriptText: `原话${shotId}`,
  rewriteTexts: [`改写${shotId}`],
  ...more,
})
const shots = [shot('a', 1, 0, 4000), shot('b', 2, 4000, 4000), shot('c', 3, 10_000, 12_500)]
const order = (list: readonly TaskShot[]) => list.map(({ shotId, sort, shotName }) => `${shotId}${sort}${shotName}`)

test('a new shot begins where the one before it ends', () => {
  expect(newShotAfter(shots[2])).toMatchObject({ startMs: 12_500, endMs: 15_500, noSourceVideo: true })
  expect(newShotAfter(shots[1])).toMatchObject({ startMs: 4001, endMs: 7001 })
  const added = { ...newShotAfter(shots[0]), shotId: 'n' }
  expect(order(insertShotBehind(shots, 'a', added))).toEqual(['a1分镜1', 'n2分镜2', 'b3分镜3', 'c4分镜4'])
  expect(order(insertShotBehind(shots, 'gone', added)).at(-1)).toBe('n4分镜4')
})

test('a deleted shot leaves its stretch of the source video to its neighbour', () => {
  const first = removeShotIntoNeighbour(shots, 'a')
  expect(first.ok && first.shots[0]).toMatchObject({ shotId: 'b', sort: 1, startMs: 0, endMs: 4000 })
  const last = removeShotIntoNeighbour(shots, 'c')
  expect(last.ok && last.shots[1]).toMatchObject({ shotId: 'b', endMs: 12_500, rewriteTexts: ['改写b'] })
  const added = removeShotIntoNeighbour([...shots, shot('n', 4, 12_500, 15_500, { noSourceVideo: true })], 'n')
  expect(added.ok && added.shots).toEqual(shots)
  expect([[], [shots[0] as TaskShot], shots].map((list) => removeShotIntoNeighbour(list, 'x'))).toEqual([
    { ok: false, reason: '分镜不能为空' },
    { ok: false, reason: '至少保留 1 个分镜' },
    { ok: false, reason: '分镜不存在' },
  ])
})

test('moved shots take the names of their places; one that stays is no change', () => {
  expect(order(moveShot(shots, 'a', 2))).toEqual(['b1分镜1', 'c2分镜2', 'a3分镜3'])
  expect(moveShot(shots, 'b', 1)).toBe(shots)
  expect(order(orderLike(shots, ['c', 'a']))).toEqual(['c1分镜1', 'a2分镜2', 'b3分镜3'])
})

test('lines are replaced for one shot, and given back by the source video', () => {
  expect(withLines(shots, 'b', [])[1]?.rewriteTexts).toEqual([''])
  expect(withLines(shots, 'b', ['改写b'])).toBe(shots)
  const silent = shot('d', 4, 0, 1, { scriptText: ' ', rewriteTexts: [' 第一句 ', '第二句'] })
  expect(restoreOriginalLines([...shots, silent]).map(({ rewriteTexts }) => rewriteTexts)).toEqual([
    ['原话a'],
    ['原话b'],
    ['原话c'],
    ['第一句'],
  ])
})
