import { describe, expect, test } from 'vitest'
import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { editTrackOf, trackById } from '../document/lookup'
import { subtitleSettingsOf } from '../document/subtitle-settings'
import { copySlotToEditTrack } from '../edit-track/fill'
import { deepFreeze } from '../testing/freeze'
import { findViolations } from '../testing/invariants'
import { clipOf, spansOf, testClip, testProject } from '../testing/small-project'
import { makeVoiceLane } from '../tracks/voice-groups'
import { deleteClips } from './delete'
import {
  deleteSubtitleSegment,
  mergeSubtitleSegment,
  setSubtitleSegmentKeywords,
  setSubtitleSegmentText,
  splitSubtitleSegment,
} from './subtitle-segments'
import { setSubtitleSettings } from './subtitle-settings'
import { addSubtitleSegment } from './subtitles'

const text = (id: string, name: string, start: number, length: number, keywords?: number[]): MixClip =>
  testClip(id, 'text', start, length, {
    name,
    storyboardClipId: 's0',
    ...(keywords && { textStyle: { keywords } as MixClip['textStyle'] }),
  })
const lane = (id: string, ...clips: MixClip[]) => makeVoiceLane('subtitle', id, id, '', 24, clips)
const voice = (group: string, length: number) =>
  makeVoiceLane('audio', `${group}-audio`, group, '', 34, [
    testClip(`${group}-voice`, 'voice', 0, length, { storyboardClipId: 's0' }),
  ])
const markedOf = (project: MixProject, id: string) => {
  const { name, textStyle } = clipOf(project, id)
  return [name, textStyle?.keywords?.map((index) => [...name][index]).join('')]
}

describe('a split', () => {
  const project = deepFreeze(testProject([8], lane('l', text('a', '🎉今日 特价全场', 0, 7, [1, 2, 5]))))

  test('cuts at a grapheme, shares the time by the letters and keeps the marks on them', () => {
    const split = splitSubtitleSegment(project, 'a', 4)
    expect(spansOf(split, 'l')).toEqual([
      ['a', 0, 3],
      ['a--split-1', 3, 7],
    ])
    expect([markedOf(split, 'a'), markedOf(split, 'a--split-1')]).toEqual([
      ['🎉今日', '今日'],
      ['特价全场', '价'],
    ])
  })

  test('takes the text as it is being typed, and is refused when a part would be blank', () => {
    const split = splitSubtitleSegment(project, 'a', 3, '🎉今日好特价全场')
    expect([markedOf(split, 'a'), markedOf(split, 'a--split-1')]).toEqual([
      ['🎉今日', '今日'],
      ['好特价全场', '价'],
    ])
    expect(splitSubtitleSegment(project, 'a', 0, 'x')).toBe(project)
    expect(splitSubtitleSegment(project, 'a', 1, ' x')).toBe(project)
  })

  test('never gives an id twice', () => {
    const twice = splitSubtitleSegment(splitSubtitleSegment(project, 'a', 6), 'a', 3)
    const without = deleteClips(twice, ['a--split-1'])
    expect(findViolations(splitSubtitleSegment(without, 'a', 1))).toEqual([])
  })
})

test('a merge joins the segment before it on the same lane, never another voice', () => {
  const project = deepFreeze(
    testProject(
      [8],
      lane('l1', text('a', '今日特价', 0, 3, [0]), text('b', ' 全场五折 ', 3, 3, [1])),
      lane('l2', text('x', '另一条', 1, 1), text('y', '口播', 4, 2)),
    ),
  )
  const merged = mergeSubtitleSegment(project, 'b', '全场六折')
  expect(markedOf(merged, 'a')).toEqual(['今日特价，全场六折', '今全'])
  expect(spansOf(merged, 'l1')).toEqual([['a', 0, 6]])
  expect(mergeSubtitleSegment(project, 'x')).toBe(project)
  expect(markedOf(mergeSubtitleSegment(project, 'b', ' '), 'a')).toEqual(['今日特价', '今'])
})

test('after a deletion the others share the voice by their texts', () => {
  const texts = [text('a', '一', 0, 2), text('b', '二二', 2, 2), text('c', '三三三', 4, 2)]
  const project = deepFreeze(testProject([8], lane('g', ...texts), voice('g', 6)))
  expect(spansOf(deleteSubtitleSegment(project, 'b'), 'g')).toEqual([
    ['a', 0, 1.5],
    ['c', 1.5, 6],
  ])
})

test('the edit track follows every edit of the segments that it shows', () => {
  const project = testProject([8], lane('g', text('a', '今日特价', 0, 3), text('b', '全场五折', 3, 3)), voice('g', 6))
  const shown = copySlotToEditTrack(project, 'g', 's0', 'text', 'copy')
  const copies = (edited: MixProject) =>
    editTrackOf(edited)?.clips.flatMap((copy) => (copy.kind === 'text' ? [[copy.name, copy.textStyle?.keywords]] : []))
  const edits = [
    splitSubtitleSegment(shown, 'a', 2),
    mergeSubtitleSegment(shown, 'b'),
    deleteSubtitleSegment(shown, 'a'),
    setSubtitleSegmentText(shown, 'a', '新'),
    setSubtitleSegmentKeywords(shown, 'a', [2, 0, 2, -1, 0.5]),
  ]
  for (const edited of edits) {
    const sources = trackById(edited, 'g')?.clips.map((clip) => [clip.name, clip.textStyle?.keywords])
    expect(copies(edited)).toEqual(sources)
    expect(findViolations(edited)).toEqual([])
  }
  expect(copies(edits[4] ?? shown)?.[0]).toEqual(['今日特价', [0, 2]])
})

test.each([
  ['typed before', '好今日特价', '特价'],
  ['typed on both sides', '好今日特价了', '特价'],
  ['typed inside', '今日特别价', '特价'],
  ['moved by other changes', '明天也特价吗', '特价'],
  ['removed', '今日五折', ''],
])('marks stay on their letters: %s', (_, name, marked) => {
  const project = testProject([8], lane('l', text('a', '今日特价', 0, 3, [2, 3])))
  expect(markedOf(setSubtitleSegmentText(project, 'a', name), 'a')).toEqual([name, marked])
})

test('equal texts, keywords and settings leave the very same project', () => {
  const project = deepFreeze(testProject([8], lane('l', text('a', '今日特价', 0, 3, [2]), text('b', '全场', 3, 1))))
  expect(setSubtitleSegmentText(project, 'a', '今日特价')).toBe(project)
  expect(setSubtitleSegmentKeywords(project, 'a', [2])).toBe(project)
  expect(setSubtitleSegmentKeywords(project, 'b', [])).toBe(project)
  expect(setSubtitleSettings(project, { mode: 'standard', keywordStyle: {} })).toBe(project)
  const styled = setSubtitleSettings(project, { keywordStyle: { fontFamily: 'Some font', bold: true } })
  expect(setSubtitleSettings(styled, { keywordStyle: { bold: true } })).toBe(styled)
  const { keywordStyle } = subtitleSettingsOf(setSubtitleSettings(styled, { keywordStyle: { fontFamily: undefined } }))
  expect([keywordStyle.fontFamily, keywordStyle.bold]).toEqual([undefined, true])
})

test('a new subtitle takes the look of the others, but not their keywords', () => {
  const project = testProject([8], lane('l', text('a', '今日特价', 0, 3, [2])))
  const added = trackById(addSubtitleSegment(project, 'l', 600000), 'l')?.clips.at(-1)
  expect(added?.textStyle?.keywords).toBeUndefined()
})
