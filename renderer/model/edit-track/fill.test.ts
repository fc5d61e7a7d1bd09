import { describe, expect, test } from 'vitest'
import type { MixClip, MixClipKind, MixProject } from '../../../common/records/mix-project'
import { deleteClip } from '../commands/delete'
import { setClipsDisabled, toggleVideoClipAudio } from '../commands/enable'
import { splitClipAt, trimEditClipAt } from '../commands/split'
import { renameClipText } from '../commands/subtitles'
import { editTrackOf } from '../document/lookup'
import { deepFreeze } from '../testing/freeze'
import { clipOf, spansOf, testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { clearEditTrack, copySlotToEditTrack } from './fill'

const SECOND = 120000
const inSlot = (id: string, kind: MixClipKind, start: number, length: number, fields = {}): MixClip =>
  testClip(id, kind, start, length, { storyboardClipId: 's0', ...fields })

/** Times of media in seconds. */
const media = (speed: number, sourceStart: number, total: number): Partial<MixClip> => ({
  speed,
  sourceStart: sourceStart * SECOND,
  sourceTotalDuration: total * SECOND,
})

const videos = makeTrack('videos', 'video', '', 42, [
  inSlot('a', 'video', 0, 2, { storyboardOrder: 0 }),
  inSlot('b', 'video', 2, 2, { storyboardOrder: 1, placementMaxDuration: 5 * SECOND, sourceTotalDuration: 5 * SECOND }),
  inSlot('c', 'video', 4, 0, {
    storyboardOrder: 2,
    storyboardHidden: true,
    placementMaxDuration: 3 * SECOND,
    sourceTotalDuration: 3 * SECOND,
  }),
])
const subtitles = makeVoiceLane('subtitle', 'subtitles', 'g', '', 24, [
  inSlot('t1', 'text', 0, 1),
  inSlot('t2', 'text', 1, 2),
])
const voice = makeVoiceLane('audio', 'voice', 'g', '', 34, [
  inSlot('v', 'voice', 0, 3, { ...media(1.3, 0, 3.9), sourceDuration: 3.9 * SECOND }),
])
const project = deepFreeze(testProject([4, 4], subtitles, voice, videos))
const ofVideo = deepFreeze(copySlotToEditTrack(project, 'videos', 's0', 'video', 'copy'))
const ofVoice = deepFreeze(copySlotToEditTrack(project, 'subtitles', 's0', 'text', 'copy'))

const copyOf = (shown: MixProject, sourceId: string): MixClip => {
  const copy = editTrackOf(shown)?.clips.find((clip) => clip.editSourceClipId === sourceId)
  if (!copy) throw new Error(`No copy of "${sourceId}"`)
  return copy
}

describe('showing a slot', () => {
  test('videos lie end to end with all they have, also the one without room in the slot', () => {
    expect(spansOf(ofVideo, 'edit-main').map(([, start, end]) => [start, end])).toEqual([
      [0, 2],
      [2, 7],
      [7, 10],
    ])
    expect(copyOf(ofVideo, 'c').storyboardHidden).toBe(false)
  })

  test('a voice group shows its texts before its voice, and takes the place of what was there', () => {
    const shown = copySlotToEditTrack(ofVideo, 'voice', 's0', 'voice', 'copy')
    expect(editTrackOf(shown)?.clips.map((clip) => clip.editSourceClipId)).toEqual(['t1', 't2', 'v'])
    expect(editTrackOf(clearEditTrack(shown))?.clips).toEqual([])
    expect(copySlotToEditTrack(ofVideo, 'voice', 's1', 'voice', 'copy')).toBe(ofVideo)
  })
})

test('split voice goes on with the words that its speed has reached, on the copy and on its lane', () => {
  const split = splitClipAt(ofVoice, copyOf(ofVoice, 'v').id, SECOND)
  const pieces = split.tracks.find((track) => track.id === 'voice')?.clips ?? []
  expect(pieces).toMatchObject([
    { timelineDuration: SECOND, sourceStart: 0, sourceDuration: 1.3 * SECOND },
    { timelineStart: SECOND, timelineDuration: 2 * SECOND, sourceStart: 1.3 * SECOND, sourceDuration: 2.6 * SECOND },
  ])
  const right = copyOf(split, pieces[1]?.id ?? '')
  expect(right).toMatchObject({ timelineStart: SECOND, sourceStart: 1.3 * SECOND, editSourceTimelineStart: SECOND })
})

test('a video that shows little of itself in its slot is split where its copy was', () => {
  const split = splitClipAt(ofVideo, copyOf(ofVideo, 'b').id, 6 * SECOND)
  expect(spansOf(split, 'videos').map(([, start, end]) => [start, end])).toEqual([
    [0, 2],
    [2, 4],
    [4, 4],
    [4, 4],
  ])
  const order = [...(split.tracks.find((track) => track.id === 'videos')?.clips ?? [])]
    .sort((a, b) => (a.storyboardOrder ?? 0) - (b.storyboardOrder ?? 0))
    .map((clip) => [clip.assetId, clip.placementMaxDuration / SECOND])
  expect(order).toEqual([
    ['asset-a', 2],
    ['asset-b', 4],
    ['asset-b', 1],
    ['asset-c', 3],
  ])
})

test.each<['left' | 'right', number, number, number]>([
  ['left', 2, 1.3, 2.6],
  ['right', 1, 0, 1.3],
])('voice keeps the right words when its %s part goes', (side, seconds, sourceStart, sourceDuration) => {
  const trimmed = trimEditClipAt(ofVoice, copyOf(ofVoice, 'v').id, SECOND, side)
  const expected = { timelineStart: 0, timelineDuration: seconds * SECOND, sourceStart: sourceStart * SECOND }
  for (const clip of [clipOf(trimmed, 'v'), copyOf(trimmed, 'v')]) {
    expect(clip).toMatchObject({ ...expected, sourceDuration: sourceDuration * SECOND })
  }
})

test('a shortened video makes room for the next ones in its slot', () => {
  const trimmed = trimEditClipAt(ofVideo, copyOf(ofVideo, 'b').id, 3 * SECOND, 'right')
  expect(spansOf(trimmed, 'videos')).toEqual([
    ['a', 0, 2],
    ['b', 2, 3],
    ['c', 3, 4],
  ])
})

test('what happens to a copy happens to its source, and the other way round', () => {
  const copy = copyOf(ofVoice, 't1')
  expect(clipOf(renameClipText(ofVoice, copy.id, '新'), 't1').name).toBe('新')
  expect(copyOf(renameClipText(ofVoice, 't1', '新'), 't1').name).toBe('新')
  expect(clipOf(setClipsDisabled(ofVoice, [copy.id], true), 't1').disabled).toBe(true)
  expect(spansOf(deleteClip(ofVoice, copy.id), 'subtitles')).toEqual([['t2', 1, 3]])
  const muted = toggleVideoClipAudio(ofVideo, copyOf(ofVideo, 'a').id)
  expect(muted.tracks.find((track) => track.id === 'videos')).toMatchObject({
    muted: true,
    clips: [{ audioMuted: true }, { audioMuted: true }, { audioMuted: true, audioManualOverride: true }],
  })
})

test('copies whose source stands on a locked track are left alone', () => {
  const locked = { ...ofVoice, tracks: ofVoice.tracks.map((track) => ({ ...track, locked: track.id === 'voice' })) }
  const copy = copyOf(locked, 'v').id
  expect(splitClipAt(locked, copy, SECOND)).toBe(locked)
  expect(trimEditClipAt(locked, copy, SECOND, 'left')).toBe(locked)
  expect(deleteClip(locked, copy)).toEqual(locked)
})
