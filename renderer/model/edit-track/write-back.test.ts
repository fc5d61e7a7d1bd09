import { expect, test } from 'vitest'
import type { MixClip, MixClipKind, MixProject, MixTrack } from '../../../common/records/mix-project'
import { editTrackOf } from '../document/lookup'
import { clipOf, testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import {
  closeEditGapAfter,
  dropStaleEditMirrors,
  editSourceOf,
  packEditSlotClips,
  pushEditClipsAfter,
  syncEditMirrors,
  writeBackEditClip,
} from './write-back'

const SECOND = 120000

/** A slot from 2 s to 8 s whose clips are copied to the edit track as "copy-<id>". */
function setUp(lane: MixTrack): { project: MixProject; edit: MixTrack } {
  const project = testProject([2, 6], lane)
  const edit = editTrackOf(project) ?? lane
  edit.clips = lane.clips.map((clip) => ({
    ...clip,
    id: `copy-${clip.id}`,
    editSourceClipId: clip.id,
    editSourceRootClipId: clip.id,
    editSourceTrackId: lane.id,
    editSourceTimelineStart: clip.timelineStart,
  }))
  return { project, edit }
}
const inSlot = (id: string, kind: MixClipKind, start: number, length: number, fields: Partial<MixClip> = {}) =>
  testClip(id, kind, start, length, { storyboardClipId: 's1', ...fields })
const voiceLane = (...clips: MixClip[]) => makeVoiceLane('audio', 'lane', 'g', '', 34, clips)

test('a trimmed voice copy gives its source the length, and the source ticks that its speed needs', () => {
  const { project, edit } = setUp(voiceLane(inSlot('v', 'voice', 2, 4, { speed: 1.3 })))
  const copy = clipOf(project, 'copy-v')
  const before = { ...copy }
  Object.assign(copy, { timelineDuration: 2 * SECOND, sourceStart: 500 })
  writeBackEditClip(project, before, copy)
  expect(clipOf(project, 'v')).toMatchObject({
    timelineDuration: 2 * SECOND,
    sourceDuration: 2.6 * SECOND,
    sourceStart: 500,
    trimmedDuration: 2 * SECOND,
    placementMaxDuration: 4 * SECOND,
  })
  expect(edit.clips).toHaveLength(1)
})

test('a copy moved out of the slot leaves its source inside', () => {
  const { project } = setUp(voiceLane(inSlot('v', 'voice', 2, 4)))
  const copy = clipOf(project, 'copy-v')
  const before = { ...copy }
  copy.timelineStart = 6 * SECOND
  writeBackEditClip(project, before, copy)
  expect(clipOf(project, 'v')).toMatchObject({ timelineStart: 6 * SECOND, timelineDuration: 2 * SECOND })
  copy.timelineStart = 20 * SECOND
  writeBackEditClip(project, before, copy)
  expect(clipOf(project, 'v')).toMatchObject({ timelineStart: 8 * SECOND - 1, timelineDuration: 1 })
})

test('a source without a link is found by what it plays', () => {
  const { project } = setUp(makeTrack('lane', 'video', '', 42, [inSlot('v', 'video', 2, 3)]))
  const copy = clipOf(project, 'copy-v')
  copy.assetId = clipOf(project, 'v').assetId
  copy.editSourceClipId = undefined
  const before = { ...copy }
  copy.timelineDuration = SECOND
  writeBackEditClip(project, before, copy)
  expect(clipOf(project, 'v').timelineDuration).toBe(SECOND)
})

test('later copies make room and close up, their sources with them', () => {
  const clips = ['a', 'b', 'c'].map((id, index) => inSlot(id, 'voice', 2 + index, 1))
  const { project, edit } = setUp(voiceLane(...clips))
  const starts = () => ['a', 'b', 'c'].map((id) => clipOf(project, id).timelineStart / SECOND)
  const first = clipOf(project, 'copy-a')
  first.timelineDuration = 2.5 * SECOND
  pushEditClipsAfter(project, edit, first, 3 * SECOND)
  expect(starts()).toEqual([2, 4.5, 5.5])
  first.timelineDuration = SECOND
  closeEditGapAfter(project, edit, first, 4.5 * SECOND)
  expect(starts()).toEqual([2, 3, 4])
  clipOf(project, 'copy-b').timelineStart = 3.5 * SECOND
  packEditSlotClips(project, edit.id, 's1', 'voice')
  expect(edit.clips.map((clip) => clip.timelineStart / SECOND)).toEqual([2, 3, 4])
})

test('copies that no longer match their source go with their whole chain', () => {
  const { project, edit } = setUp(
    makeTrack('lane', 'video', '', 42, [inSlot('a', 'video', 2, 1), inSlot('b', 'video', 3, 1)]),
  )
  edit.clips.push({ ...clipOf(project, 'copy-a'), id: 'copy-of-copy', editSourceClipId: 'copy-a' })
  dropStaleEditMirrors(project, 'a')
  expect(edit.clips).toHaveLength(3)
  clipOf(project, 'a').storyboardClipId = 's0'
  dropStaleEditMirrors(project, 'a')
  expect(edit.clips.map((clip) => clip.id)).toEqual(['copy-b'])
  expect(editSourceOf(project, 'copy-b')).toBe('b')
  expect(editSourceOf(project, 'b')).toBeUndefined()
  clipOf(project, 'b').volume = 30
  syncEditMirrors(project, clipOf(project, 'b'))
  expect(clipOf(project, 'copy-b').volume).toBe(30)
})
