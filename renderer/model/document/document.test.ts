import { afterEach, expect, test } from 'vitest'
import type { MixClip, MixTrack } from '../../../common/records/mix-project'
import { deepFreeze } from '../testing/freeze'
import { randomProject } from '../testing/random-project'
import { clipOf, testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { ttsMetaOf } from './clip-values'
import { clearEditTrackClips, cloneProject, withoutDisabledClips } from './clone'
import { idStamp, setIdClock } from './ids'
import { clipsOverlapOnTrack, storyboardSlotAt, storyboardSlotAtOrEnd } from './lookup'
import { mixSettingsOf } from './mix-settings'
import { shareUnchanged } from './share-unchanged'
import { withKeywordStyleDefaults } from './subtitle-settings'
import { canDeleteTrack, isEditableTrack, trackAcceptsClip, trackAcceptsMaterialKind } from './track-rules'

afterEach(() => setIdClock())

const track = (kind: MixTrack['kind'], fields: Partial<MixTrack> = {}): MixTrack => ({
  ...makeTrack('t', kind, '', 24),
  ...fields,
})
const bound = testClip('bound', 'text', 0, 1, { storyboardClipId: 's0' })
const free = testClip('free', 'text', 0, 1)
const video = testClip('v', 'video', 0, 1)

test.each<[string, MixTrack, MixClip, boolean]>([
  ['video on the empty edit track', track('edit'), video, true],
  ['a second video on the edit track', track('edit', { clips: [video] }), video, false],
  ['a subtitle on its lane', makeVoiceLane('subtitle', 'l', 'g', ''), bound, true],
  ['a free text on a subtitle lane', makeVoiceLane('subtitle', 'l', 'g', ''), free, false],
  ['a subtitle on a free text track', track('text'), bound, false],
  ['a free text on a free text track', track('text'), free, true],
  ['a subtitle on the composite text lane', track('text', { compositeRole: 'text' }), bound, false],
  ['a text on the composite header', track('composite', { compositeRole: 'header' }), free, false],
  ['a video on an old composite track', track('composite'), video, true],
  ['a video on a guide track', track('guide'), video, false],
])('%s', (_, on, clip, accepted) => {
  expect(trackAcceptsClip(on, clip)).toBe(accepted)
})

test('locks, and what a library item may be dropped on', () => {
  expect(trackAcceptsMaterialKind('music', track('bgm', { locked: true }))).toBe(false)
  expect(trackAcceptsMaterialKind('materials', track('storyboard'))).toBe(true)
  expect(trackAcceptsMaterialKind('sticker', track('video'))).toBe(false)
  expect(trackAcceptsMaterialKind('toString', track('video'))).toBe(false)
  expect(isEditableTrack(track('bgm', { locked: true }))).toBe(false)
  expect(canDeleteTrack(track('video', { acceptsDrop: true }))).toBe(false)
  expect(canDeleteTrack(track('sticker', { compositeRole: 'sticker' }))).toBe(false)
})

test('the last slot holds its own end', () => {
  const project = testProject([2, 3])
  expect(storyboardSlotAt(project, 240000)?.id).toBe('s1')
  expect(storyboardSlotAt(project, 600000)).toBeUndefined()
  expect(storyboardSlotAtOrEnd(project, 600000)?.id).toBe('s1')
})

test('clips that touch do not overlap', () => {
  const lane = track('bgm', { clips: [testClip('a', 'audio', 1, 1)] })
  expect(clipsOverlapOnTrack(lane, undefined, 0, 120000)).toBe(false)
  expect(clipsOverlapOnTrack(lane, undefined, 0, 120001)).toBe(true)
  expect(clipsOverlapOnTrack(lane, 'a', 0, 240000)).toBe(false)
  expect(clipsOverlapOnTrack(lane, undefined, 0, 240000, ['text'])).toBe(false)
})

test('a working copy can be changed without touching its original', () => {
  const project = deepFreeze(randomProject(3))
  const copy = cloneProject(project)
  for (const clip of copy.tracks.flatMap((each) => each.clips)) clip.timelineStart += 1
  copy.tracks.length = 0
  copy.frameRate.numerator = 25
  expect(project).toEqual(randomProject(3))
})

test('filters answer the project itself when nothing is to be left out', () => {
  const project = deepFreeze(testProject([1], track('bgm', { clips: [testClip('a', 'audio', 0, 1)] })))
  expect(withoutDisabledClips(project)).toBe(project)
  expect(clearEditTrackClips(project)).toBe(project)
  const copy = cloneProject(project)
  clipOf(copy, 'a').disabled = true
  expect(withoutDisabledClips(copy).tracks.flatMap((each) => each.clips.map((clip) => clip.id))).toEqual(['s0'])
})

test('an edited copy shares what the edit left alone', () => {
  const project = deepFreeze(randomProject(5))
  expect(shareUnchanged(project, cloneProject(project))).toBe(project)
  const copy = cloneProject(project)
  const edited = copy.tracks.find((each) => each.clips.length > 1)
  if (edited?.clips[0]) edited.clips[0].volume = 7
  const shared = shareUnchanged(project, copy)
  expect(shared).toEqual(copy)
  const different = shared.tracks.filter((each, index) => each !== project.tracks[index])
  expect(different.map((each) => each.id)).toEqual([edited?.id])
  expect(different[0]?.clips[1]).toBe(project.tracks.find((each) => each.id === edited?.id)?.clips[1])
})

test('ids made within one millisecond differ', () => {
  setIdClock(() => 1000)
  expect([idStamp(), idStamp(), idStamp()]).toEqual([1000, 1001, 1002])
})

test('stored settings fall back to their defaults', () => {
  const stored = { mixSettings: { compositionMode: 'other', voiceRule: 'ordered' } } as never
  expect(mixSettingsOf(stored)).toEqual({ compositionMode: 'voice', voiceRule: 'ordered' })
  expect(withKeywordStyleDefaults({ color: '#00ff00', fontFamily: undefined })).toMatchObject({
    color: '#00ff00',
    fontSize: 32,
  })
  expect(ttsMetaOf('MP4')).toBeUndefined()
  expect(ttsMetaOf('{"other":1}')).toBeUndefined()
  expect(ttsMetaOf('{"tts":{"voiceId":7}}')).toEqual({ voiceId: 7 })
})
