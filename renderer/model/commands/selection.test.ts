import { expect, test } from 'vitest'
import { copySlotToEditTrack } from '../edit-track/fill'
import { deepFreeze } from '../testing/freeze'
import { testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { selectClip, shownCandidate, shownVoiceGroupId } from './selection'

const inSlot = { storyboardClipId: 's0' }
const project = deepFreeze(
  testProject(
    [4],
    makeTrack('v1', 'video', '', 42, [testClip('a', 'video', 0, 2, inSlot)]),
    makeTrack('v2', 'video', '', 42, [testClip('b', 'video', 0, 2, inSlot)]),
    makeVoiceLane('subtitle', 't1', 'g1', '', 24, [testClip('x', 'text', 0, 2, inSlot)]),
    makeVoiceLane('subtitle', 't2', 'g2', '', 24, [testClip('y', 'text', 0, 2, inSlot)]),
    makeVoiceLane('audio', 'o2', 'g2', '', 34, [testClip('z', 'voice', 0, 2, inSlot)]),
  ),
)

test('what is selected is on show, and stays so when nothing is selected', () => {
  expect([shownCandidate(project, 's0')?.id, shownVoiceGroupId(project, 's0')]).toEqual(['a', 'g1'])
  const chosen = selectClip(selectClip(project, 'b'), 'y')
  expect(chosen.activeSelection).toEqual({ video: { s0: 'b' }, voice: { s0: 'z' }, selectedClipId: 'y' })
  const left = selectClip(chosen, undefined)
  expect([shownCandidate(left, 's0')?.id, shownVoiceGroupId(left, 's0')]).toEqual(['b', 'g2'])
  expect(selectClip(left, undefined)).toBe(left)
  expect(selectClip(chosen, 'y')).toBe(chosen)
})

test('for a copy on the edit track its source is remembered, which is saved', () => {
  const shown = copySlotToEditTrack(project, 'v2', 's0', 'video', 'copy')
  const copy = shown.tracks.find((track) => track.kind === 'edit')?.clips[0]
  expect(selectClip(shown, copy?.id).activeSelection?.selectedClipId).toBe('b')
})
