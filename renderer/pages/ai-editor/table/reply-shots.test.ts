/*
 * Checks how the shots of a reply find their rows, how they replace or join what stands there, and
 * how line numbers are added and removed. The functions are pure, so each test passes plain lists
 * and compares the result.
 */
import { expect, test } from 'vitest'
import type { ShotReply } from '../../../../common/records/remix'
import { numberedLine, stripLeadingNumber } from './line-number'
import { applyReplyShots, meetsText, withRowsByName } from './reply-shots'

/**
 * The first number in the name becomes the index: "分镜2" gives 2, and a name without digits gives
 * 0, which means no row of its own.
 */
const shot = (shotName: string, ...lines: string[]): ShotReply => ({
  shotName,
  lines,
  sceneDesc: `${shotName}的画面`,
  shotIndex: Number(/\d+/.exec(shotName)?.[0] ?? 0),
})

// Two shots ask for row 2. The first one wins, and "多余" is dropped.
test('shots go to their rows; rows between them keep their texts and are named', () => {
  const before = { lines: ['旧一', '', ''], sceneNotes: ['', '', ''] }
  const shots = [shot('分镜2', '01、开场', '2. 接着'), shot('分镜5', '结尾'), shot('分镜2', '多余')]
  expect(meetsText(shots, before)).toBe(false)
  expect(applyReplyShots(shots, before, 'overwrite')).toEqual({
    lines: ['旧一', '1. 开场\n2. 接着', '', '', '结尾'],
    sceneNotes: ['', '分镜2的画面', '', '', '分镜5的画面'],
    missing: [1, 3, 4],
  })
})

// A note of mere spaces counts as empty, so it is replaced even when appending.
test('both texts are kept when asked for', () => {
  const before = { lines: ['A'], sceneNotes: [' '] }
  expect(meetsText([shot('分镜1', 'B')], before)).toBe(true)
  expect(applyReplyShots([shot('分镜1', '1. B', '2. C')], before, 'append')).toEqual({
    lines: ['A\n1. B\n2. C'],
    sceneNotes: ['分镜1的画面'],
    missing: [],
  })
})

// "产品" is found as the third name and "分镜1" asks for the first row, which leaves the second for
// "别的".
test('a shot without a number finds its row by name, else the first free one', () => {
  const names = ['分镜1', '分镜2', '产品']
  const shots = withRowsByName([shot('别的', 'x'), shot('产品', 'y'), shot('分镜1', 'z')], names)
  expect(applyReplyShots(shots, { lines: [], sceneNotes: [] }, 'overwrite').lines).toEqual(['z', 'x', 'y'])
  expect(meetsText([shot('别的', 'x')], { lines: ['写好的'], sceneNotes: [] })).toBe(true)
})

test.each([
  ['你好', '1. 你好', '你好'],
  ['2. 你好', '2. 你好', '你好'],
  ['', '', ''],
  ['3.5折', '1. 3.5折', '3.5折'],
])('%j is shown as %j', (line, shown, stored) => {
  expect(numberedLine(line)).toBe(shown)
  expect(stripLeadingNumber(shown)).toBe(stored)
  expect(stripLeadingNumber('3.5折')).toBe('3.5折')
})
