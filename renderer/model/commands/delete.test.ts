import { expect, test } from 'vitest'
import type { MixClip, MixClipKind, MixProject } from '../../../common/records/mix-project'
import { editTrackOf, slotsOf, storyboardTrackOf } from '../document/lookup'
import { isFreeTextTrack, isStickerTrack } from '../document/track-rules'
import { copySlotToEditTrack } from '../edit-track/fill'
import { deepFreeze } from '../testing/freeze'
import { clipOf, spansOf, testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { clearStoryboardContent, deleteClip, deleteClips } from './delete'
import { deleteTrack } from './delete-track'
import { setStoryboardTransition } from './styles'
import { toggleTrackFlag } from './track-flags'

const inSlot = (slot: string, id: string, kind: MixClipKind, start: number, length: number): MixClip =>
  testClip(id, kind, start, length, { storyboardClipId: slot })

/** Two slots of 4 s with video, voice and subtitles. */
function setUp(): MixProject {
  const videos = [
    inSlot('s0', 'v0', 'video', 0, 2),
    inSlot('s0', 'v1', 'video', 2, 2),
    inSlot('s1', 'v2', 'video', 4, 4),
  ]
  const project = testProject(
    [4, 4],
    makeVoiceLane('subtitle', 'subtitles', 'g', '', 24, [
      inSlot('s0', 't0', 'text', 0, 4),
      inSlot('s1', 't1', 'text', 4, 4),
    ]),
    makeVoiceLane('audio', 'voice', 'g', '', 34, [
      inSlot('s0', 'a0', 'voice', 0, 4),
      inSlot('s1', 'a1', 'voice', 4, 4),
    ]),
    makeTrack('videos', 'video', '', 42, videos),
  )
  return deepFreeze(project)
}

test('the clips of a deleted slot go with it, and the rest closes up', () => {
  const left = deleteClip(setUp(), 's0')
  expect(slotsOf(left)).toMatchObject([{ id: 's1', timelineStart: 0 }])
  expect([spansOf(left, 'videos'), spansOf(left, 'voice'), spansOf(left, 'subtitles')]).toEqual([
    [['v2', 0, 4]],
    [['a1', 0, 4]],
    [['t1', 0, 4]],
  ])
})

test('the other candidates of a slot close up behind a deleted one', () => {
  expect(spansOf(deleteClip(setUp(), 'v0'), 'videos')[0]).toEqual(['v1', 0, 2])
})

test('when the last clip of a voice group leaves a slot, its copies leave the edit track', () => {
  const shown = copySlotToEditTrack(setUp(), 'voice', 's0', 'voice', 'copy')
  expect(editTrackOf(deleteClips(shown, ['t0']))?.clips).toHaveLength(1)
  expect(editTrackOf(deleteClips(shown, ['t0', 'a0']))?.clips).toEqual([])
})

test('clearing a slot of its voice leaves its videos, and locked tracks keep theirs', () => {
  const project = setUp()
  const cleared = clearStoryboardContent(project, 's0', 'voice')
  expect([spansOf(cleared, 'voice'), spansOf(cleared, 'subtitles')]).toEqual([[['a1', 4, 8]], [['t1', 4, 8]]])
  expect(spansOf(cleared, 'videos')).toHaveLength(3)
  const locked = toggleTrackFlag(project, 'voice', 'locked')
  expect(spansOf(clearStoryboardContent(locked, 's0', 'voice'), 'voice')).toHaveLength(2)
  expect(clearStoryboardContent(project, 'gone', 'voice')).toBe(project)
})

test('a track goes with its family', () => {
  const project = setUp()
  expect(deleteTrack(project, 'voice').tracks.some((track) => track.voiceLane)).toBe(false)
  expect(deleteTrack(project, 'storyboard-main')).toBe(project)
  expect(deleteTrack(project, 'composite-1-text')).toBe(project)
  const stickers = [
    makeTrack('x', 'sticker', '', 24, [testClip('x1', 'sticker', 0, 1)]),
    makeTrack('y', 'sticker', '', 24),
  ]
  const withoutStickers = deleteTrack(testProject([4], ...stickers), 'y')
  expect(withoutStickers.tracks.filter(isStickerTrack)).toMatchObject([{ clips: [] }])
  expect(deleteTrack(project, 'text-free').tracks.filter(isFreeTextTrack)).toHaveLength(1)
})

test('hiding a lane hides its voice group and switches its clips off; showing it brings all back', () => {
  const hidden = toggleTrackFlag(setUp(), 'subtitles', 'visible')
  expect([clipOf(hidden, 'a0').disabled, clipOf(hidden, 't1').disabled]).toEqual([true, true])
  const shown = toggleTrackFlag(hidden, 'voice', 'visible')
  expect(shown).toEqual(setUp())
  const slotsHidden = toggleTrackFlag(shown, 'storyboard-main', 'visible')
  expect(storyboardTrackOf(slotsHidden)).toMatchObject({ visible: false })
  expect(clipOf(slotsHidden, 's0').disabled).toBeUndefined()
})

test('the composite group is muted as one', () => {
  const project = testProject([4])
  project.tracks.find((track) => track.compositeRole === 'video')?.clips.push(testClip('c', 'video', 0, 2))
  const muted = toggleTrackFlag(project, 'composite-1', 'muted')
  expect(muted.tracks.filter((track) => track.compositeRole).every((track) => track.muted)).toBe(true)
  expect(clipOf(muted, 'c').audioMuted).toBe(true)
  expect(toggleTrackFlag(project, 'composite-1', 'textHidden')).toBe(project)
})

test('a transition that reads the same changes nothing', () => {
  const project = testProject([4, 4])
  const faded = setStoryboardTransition(project, 's1', { type: 'fade', durationSeconds: 0.5 })
  expect(clipOf(faded, 's1').transition).toEqual({ type: 'fade', durationSeconds: 0.5 })
  expect(setStoryboardTransition(faded, 's1', { type: 'fade' } as never)).toBe(faded)
  expect(setStoryboardTransition(faded, 's1', undefined)).toEqual(project)
  expect(setStoryboardTransition(faded, 'gone', undefined)).toBe(faded)
})
