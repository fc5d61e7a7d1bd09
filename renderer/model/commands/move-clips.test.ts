import { expect, test } from 'vitest'
import type { MixClip, MixClipKind, MixProject, MixTrack } from '../../../common/records/mix-project'
import { isOrdinaryVideoTrack } from '../document/track-rules'
import { deepFreeze } from '../testing/freeze'
import { spansOf, testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { moveClips } from './move-clips'

const SECOND = 120000
const inSlot = (slot: string, id: string, kind: MixClipKind, start: number, length: number): MixClip =>
  testClip(id, kind, start, length, { storyboardClipId: slot })
const music = (id: string, ...clips: MixClip[]): MixTrack => makeTrack(id, 'bgm', '', 36, clips)
const move = (project: MixProject, ids: string[], seconds: number, lanes?: number) =>
  moveClips(deepFreeze(project), ids, seconds * SECOND, lanes)

test('clips that touch move together, whichever was named first, or not at all', () => {
  const clips = [testClip('a', 'audio', 0, 2), testClip('b', 'audio', 2, 2), testClip('c', 'audio', 7, 2)]
  const project = testProject([20], music('m', ...clips))
  const spans = [
    ['a', 2, 4],
    ['b', 4, 6],
    ['c', 7, 9],
  ]
  expect(spansOf(move(project, ['a', 'b'], 2), 'm')).toEqual(spans)
  expect(spansOf(move(project, ['b', 'a'], 2), 'm')).toEqual(spans)
  expect(move(project, ['a', 'b'], 4)).toBe(project)
  expect(move(project, ['a', 's0'], 0)).toBe(project)
})

test('a track that runs empty stays until all clips have changed theirs', () => {
  const project = testProject(
    [20],
    music('m1', testClip('a', 'audio', 0, 2)),
    music('m2', testClip('b', 'audio', 0, 2)),
  )
  const moved = move(project, ['a', 'b'], 0, 1)
  expect([spansOf(moved, 'm1'), spansOf(moved, 'm2')]).toEqual([[], [['a', 0, 2]]])
  expect(moved.tracks.filter((track) => track.kind === 'bgm').map((track) => track.clips.length)).toEqual([1, 1, 0])
})

test('candidates sent to the drop target stay together on the track that it becomes', () => {
  const clips = [inSlot('s0', 'a', 'video', 0, 2), inSlot('s1', 'b', 'video', 5, 2)]
  const project = testProject([5, 5], makeTrack('v', 'video', '', 42, [...clips, inSlot('s1', 'c', 'video', 7, 1)]))
  const tracks = move(project, ['a', 'b'], 0, -1).tracks.filter(isOrdinaryVideoTrack)
  expect(tracks.map((track) => track.clips.map((clip) => clip.id).sort())).toEqual([[], ['a', 'b'], ['c']])
  expect(move(project, ['a', 'b'], 100)).toBe(project)
})

test('a subtitle that its slot would hold back keeps the others where they are', () => {
  const texts = [inSlot('s0', 'a', 'text', 0, 1), inSlot('s1', 'b', 'text', 5, 1)]
  const project = testProject([5, 5], makeVoiceLane('subtitle', 'lane', 'g', '', 24, texts))
  expect(spansOf(move(project, ['a', 'b'], 4), 'lane').map(([, start]) => start)).toEqual([4, 9])
  expect(move(project, ['a', 'b'], 4.5)).toBe(project)
})
