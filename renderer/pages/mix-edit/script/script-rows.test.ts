import { expect, test } from 'vitest'
import type { StoredShot } from '../../../../common/records/remix'
import { translate } from '../../../i18n/translate'
import {
  formatShotDuration,
  mergeScriptRowsIntoShots,
  normalizeScriptLines,
  type ScriptRow,
  scriptRowsFromShots,
} from './script-rows'

const SHOTS: StoredShot[] = [
  { shotId: 'b', sort: 2, startMs: 1000, endMs: 1000, suggestedDurationMs: 4200, scriptText: ' 第二段 ' },
  { sort: 1, startMs: 0, endMs: 9500, rewriteTexts: ['一', '二'] },
  { shotId: 'c', sort: 3, noSourceVideo: true, shotName: '结尾' },
]
const rowsOf = (shots: StoredShot[]) =>
  scriptRowsFromShots(shots, { id: 1, name: 'v.mp4', url: '/v.mp4' }, translate as never)

test('each shot is a row, in the order of the film', () => {
  expect(
    rowsOf(SHOTS).map(({ id, title, lines, durationMs, videoUrl }) => [id, title, lines, durationMs, videoUrl]),
  ).toEqual([
    ['shot-0', '分镜 1', ['一', '二'], 9500, '/v.mp4'],
    ['b', '分镜 2', ['第二段'], 4200, '/v.mp4'],
    ['c', '结尾', [''], 0, ''],
  ])
})

test('an edited line reaches its shot, also one without an id; all others stay as they are', () => {
  const edit = (id: string, lines: string[]) =>
    mergeScriptRowsIntoShots(
      SHOTS,
      rowsOf(SHOTS)
        .filter((row) => row.id === id)
        .map((row): ScriptRow => ({ ...row, lines })),
    )
  const changed = edit('shot-0', ['新', ' '])
  expect(changed[1]).toEqual({ ...SHOTS[1], rewriteTexts: ['新'] })
  expect([changed[0], changed[2]]).toEqual([SHOTS[0], SHOTS[2]])
  expect(edit('b', [' '])[0]?.rewriteTexts).toEqual([''])
})

test('blank lines go; one empty line is left of a script without words', () => {
  expect(normalizeScriptLines([' a ', '', ' '])).toEqual(['a'])
  expect(normalizeScriptLines([' '])).toEqual([''])
})

test.each([
  [4200, '4.2s'],
  [9500, '9.5s'],
  [59600, '60s'],
  [65000, '1:05'],
])('%d ms are shown as %s', (ms, text) => expect(formatShotDuration(ms)).toBe(text))
