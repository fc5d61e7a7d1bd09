/*
 * Checks how table rows are spread over shots, how rows without a place are counted and what
 * becomes of lines already there. Small builders make shots and rows with the fields that the
 * import reads. Most results are reduced to their texts before they are compared.
 */
import { expect, test } from 'vitest'
import type { TaskShot } from '../../../../../common/records/remix'
import { countLeftOut, importScriptRows } from './import-script'

const shot = (shotId: string, ...rewriteTexts: string[]) => ({ shotId, rewriteTexts, sceneDesc: 'scene' }) as TaskShot
const row = (scriptNo: number, shotId?: string, ...lines: string[]) => ({ scriptNo, shotId, lines, sceneDesc: 'new' })
const linesIn = (shots: readonly TaskShot[]) => shots.map(({ rewriteTexts }) => rewriteTexts)

test('rows of a template fill the shots in turn, those of a rewrite their own shots', () => {
  const shots = [shot('a', 'A'), shot('b', 'B')]
  const rows = [row(1, undefined, 'one'), row(2, undefined, 'two'), row(3, undefined, 'three')]
  expect(linesIn(importScriptRows(shots, rows, 'OVERWRITE'))).toEqual([['one'], ['two']])
  // Shot a is not chosen and takes no row, so the first row is still there for b.
  expect(linesIn(importScriptRows(shots, rows, 'OVERWRITE', ['b']))).toEqual([['A'], ['one']])
  expect(linesIn(importScriptRows(shots, [row(1, 'b', 'new'), row(2, 'gone', 'x')], 'APPEND'))).toEqual([
    ['A'],
    ['B', 'new'],
  ])
})

test('rows without a shot are counted', () => {
  const shots = [shot('a', 'A'), shot('b', 'B')]
  const rows = [row(1), row(2), row(3)]
  // Three rows for two shots leave one over.
  expect(countLeftOut(shots, rows)).toBe(1)
  expect(countLeftOut(shots, rows.slice(2))).toBe(0)
  expect(countLeftOut(shots, [row(1, 'b'), row(2, 'gone')])).toBe(1)
})

test('appending tidies the present lines and damages none', () => {
  // The first line loses its number, turns out to be a placeholder and is dropped. 3.5 and 10.5
  // stay whole, as a digit follows the dot.
  const present = ['1、请输入或添加台词', '2. hello', '3.5折起', '10.5 元', ' ']
  const [appended] = importScriptRows([shot('a', ...present)], [row(1, 'a', 'new', ' ')], 'APPEND')
  expect(appended).toMatchObject({ rewriteTexts: ['hello', '3.5折起', '10.5 元', 'new'], sceneDesc: 'scene' })
})

test('an unfinished table replaces nothing', () => {
  const shots = [shot('a', 'A'), shot('b', 'B')]
  // Only blank lines came for a, so it keeps its text; b takes its one written line.
  const imported = importScriptRows(shots, [row(1, 'a', '', ' '), row(2, 'b', 'half', '')], 'OVERWRITE')
  expect(linesIn(imported)).toEqual([['A'], ['half']])
  expect(imported[1]?.sceneDesc).toBe('new')
})
