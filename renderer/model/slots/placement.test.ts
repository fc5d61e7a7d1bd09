import { expect, test } from 'vitest'
import type { MixClip, MixClipKind } from '../../../common/records/mix-project'
import { slotsOf, storyboardTrackOf } from '../document/lookup'
import { deepFreeze } from '../testing/freeze'
import { testClip, testProject } from '../testing/small-project'
import { repairSpeedSourceStarts } from '../tracks/repairs'
import { clampClipToSlot, ensureFirstStoryboardSlot, firstFreeStart, nearestSlotIndex } from './placement'
import { moveStoryboardSlot } from './relay'

const SECOND = 120000

test.each<[MixClipKind, string, number, number, number, number]>([
  ['video', 's1', 0, 9, 2, 3],
  ['voice', 's1', 9, 1, 4, 1],
  ['voice', 's1', 2, 4, 1, 4],
  ['voice', 's0', 0, 3, 0, 3],
  ['text', 's1', 1, 2, 2, 2],
  ['text', 's0', 1, 3, 0, 2],
])(
  '%s clip in slot %s from %d s for %d s lands at %d s for %d s',
  (kind, slotId, start, length, newStart, newLength) => {
    const project = testProject([2, 3])
    const fitted = clampClipToSlot(project, testClip('c', kind, start, length, { storyboardClipId: slotId }))
    expect([fitted?.timelineStart, fitted?.timelineDuration]).toEqual([newStart * SECOND, newLength * SECOND])
  },
)

test('a clip of a slot that is gone can not be placed', () => {
  const free = testClip('c', 'text', 0, 1)
  expect(clampClipToSlot(testProject([2]), free)).toBe(free)
  expect(clampClipToSlot(testProject([2]), { ...free, storyboardClipId: 'gone' })).toBeUndefined()
})

test('the first free start lies behind everything in the way', () => {
  const clips = [testClip('a', 'text', 1, 2), testClip('b', 'text', 3, 1)]
  expect(firstFreeStart(clips, 0, 2 * SECOND)).toBe(4 * SECOND)
  expect(firstFreeStart([...clips].reverse(), 0, 2 * SECOND)).toBe(4 * SECOND)
  expect(firstFreeStart(clips, -5, SECOND)).toBe(0)
})

test('a dragged slot goes where its centre is nearest', () => {
  const project = deepFreeze(testProject([2, 3, 4]))
  const at = (start: number) => nearestSlotIndex(slotsOf(project), 's0', start * SECOND)
  expect([0, 4.25, 6].map(at)).toEqual([0, 1, 2])
  expect(nearestSlotIndex(slotsOf(project), 'gone', 0)).toBe(-1)
  const moved = moveStoryboardSlot(project, 'storyboard-main', 's0', 6 * SECOND)
  expect(slotsOf(moved).map((slot) => [slot.id, slot.timelineStart / SECOND])).toEqual([
    ['s1', 0],
    ['s2', 3],
    ['s0', 7],
  ])
  expect(moveStoryboardSlot(project, 'storyboard-main', 'gone', 0)).toBe(project)
})

test('the first video brings the first slot', () => {
  const project = testProject([])
  const slot = ensureFirstStoryboardSlot(project, 'clip', 50 * SECOND)
  expect(slot).toMatchObject({ id: 'clip-storyboard', name: '分镜 1', secondaryLabel: '50.00s' })
  expect(project.duration).toBe(50 * SECOND)
  expect(ensureFirstStoryboardSlot(project, 'other', 1)).toBe(slot)
  project.tracks = project.tracks.filter((track) => track !== storyboardTrackOf(project))
  expect(ensureFirstStoryboardSlot(project, 'other', 1)).toBeUndefined()
})

test('pieces of a split clip get the source starts that their speed needs', () => {
  const pieces = (speed: number): MixClip[] =>
    [0, 1, 2].map((start) =>
      testClip(`p${start}`, 'audio', start, 1, { speed, mediaUrl: 'm', sourceStart: start * SECOND }),
    )
  const sources = (speed: number) => {
    const project = testProject([3])
    const music = project.tracks.at(-1)
    if (music) music.clips = pieces(speed)
    repairSpeedSourceStarts(project)
    repairSpeedSourceStarts(project)
    return music?.clips.map((clip) => clip.sourceStart / SECOND)
  }
  expect(sources(2)).toEqual([0, 2, 4])
  expect(sources(1)).toEqual([0, 1, 2])
})
