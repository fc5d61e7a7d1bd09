/*
 * Runs the tidy-up on small projects and compares the counts of repairs, the clips' times and
 * places, and the identity of the result. Lengths are given to the helpers in seconds, while the
 * project itself stores finer units. A project without repairs must come back as the same object,
 * and tidying twice must change nothing more.
 */
import { describe, expect, test } from 'vitest'
import type { MixClip, MixClipKind, MixProject, MixTrack } from '../../../common/records/mix-project'
import { defaultStickerStyle, defaultTextStyle } from '../document/clip-defaults'
import { slotsOf } from '../document/lookup'
import { deepFreeze } from '../testing/freeze'
import { clipOf, spansOf, testClip, testProject } from '../testing/small-project'
import { textBoxSize } from '../text/text-box'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { type ArrangeCounts, arrangeProject, DEFAULT_ARRANGE_OPTIONS, EMPTY_ARRANGE_COUNTS } from './arrange'
import { isPlaceholderTextClip } from './placeholder-texts'

/**
 * Timeline units in a second.
 */
const SECOND = 120000
const inSlot = (slot: string, id: string, kind: MixClipKind, start: number, length: number, fields = {}): MixClip =>
  testClip(id, kind, start, length, { storyboardClipId: slot, ...fields })
/**
 * Both lanes carry the group id 'g', so they count as one voice group: subtitles on 't', voice on
 * 'v'.
 */
const lanes = (texts: MixClip[], voices: MixClip[]): MixTrack[] => [
  makeVoiceLane('subtitle', 't', 'g', '', 24, texts),
  makeVoiceLane('audio', 'v', 'g', '', 34, voices),
]
/**
 * The input is frozen, so a step that wrote to it instead of the working copy would throw.
 */
const tidy = (project: MixProject) => arrangeProject(deepFreeze(project), DEFAULT_ARRANGE_OPTIONS)
/**
 * Counts not named must be zero, so a repair nobody expected fails the test too.
 */
const only = (counts: Partial<ArrangeCounts>): ArrangeCounts => ({ ...EMPTY_ARRANGE_COUNTS, ...counts })

test.each([
  ['文本 ', true],
  [' \n', true],
  ['默认文案', true],
  ['文本框', false],
])('"%s" is a placeholder: %s', (name, expected) => {
  expect(isPlaceholderTextClip({ kind: 'text', name })).toBe(expected)
})

test('a tidy project comes back itself, and so does any with all options off', () => {
  const project = testProject([4], ...lanes([inSlot('s0', 'a', 'text', 0, 4)], [inSlot('s0', 'b', 'voice', 0, 4)]))
  expect(tidy(project)).toEqual({ project, counts: EMPTY_ARRANGE_COUNTS })
  expect(tidy(project).project).toBe(project)
  // Two empty lanes would go if an option were on; with all off the project returns before it is
  // even copied.
  const untidy = testProject([4], ...lanes([], []))
  const off = Object.fromEntries(Object.keys(DEFAULT_ARRANGE_OPTIONS).map((option) => [option, false]))
  expect(arrangeProject(untidy, off as never).project).toBe(untidy)
})

describe('tracks', () => {
  test('an empty voice group goes as a whole, one that still says something stays', () => {
    expect(tidy(testProject([4], ...lanes([], []))).counts).toEqual(only({ emptyTracks: 2 }))
    // The voice lane is empty, but a subtitle keeps its group in use, so both lanes stay.
    expect(tidy(testProject([4], ...lanes([inSlot('s0', 'a', 'text', 0, 4)], []))).counts).toEqual(only({}))
  })

  test('videos of a slot move down to free tracks, unless these are busy or locked', () => {
    const upper = makeTrack('upper', 'video', '', 42, [
      inSlot('s0', 'a', 'video', 0, 2),
      inSlot('s1', 'b', 'video', 4, 2),
    ])
    const lower = makeTrack('lower', 'video', '', 42, [inSlot('s0', 'c', 'video', 0, 4)])
    // Tracks are filled from the last one up. In the first slot 'c' holds the lower track, so 'a'
    // stays; in the second slot the lower track is free and takes 'b'.
    const packed = tidy(testProject([4, 4], upper, lower))
    expect(packed.counts).toEqual(only({ videoTrackAlignments: 1 }))
    expect(spansOf(packed.project, 'lower').map(([id]) => id)).toEqual(['c', 'b'])
    expect(tidy(packed.project).project).toBe(packed.project)
    // A locked track is no target, which leaves a single track and nothing to pack.
    const locked = testProject([4, 4], upper, { ...lower, locked: true })
    expect(tidy(locked).project).toBe(locked)
  })
})

describe('voice', () => {
  test('a late voice moves to the start of its slot with its subtitles', () => {
    const project = testProject(
      [2, 4],
      ...lanes([inSlot('s1', 'a', 'text', 3.2, 2.8)], [inSlot('s1', 'b', 'voice', 3.2, 2.8)]),
    )
    // With this option off the slots keep their lengths, and only the voice's move is counted. The
    // subtitle goes along by the same 1.2 s, from 3.2 to 2.
    const moved = arrangeProject(project, { ...DEFAULT_ARRANGE_OPTIONS, alignStoryboardsToVoice: false })
    expect(moved.counts).toEqual(only({ voiceAlignments: 1 }))
    expect(spansOf(moved.project, 't')).toEqual([['a', 2, 4.8]])
    // Only the subtitle lane is locked, yet the voice stays too, since the two would drift apart.
    const locked = { ...project, tracks: project.tracks.map((track) => ({ ...track, locked: track.id === 't' })) }
    expect(spansOf(tidy(locked).project, 'v')[0]?.[1]).toBe(3.2)
  })

  // The whole source counts, not the trimmed part: 2 s cut from 4 give a slot of 4. A gap of 0.03
  // s is ignored, and a voice without media changes nothing.
  test.each([
    ['longer than its slot', 5, { sourceTotalDuration: 6 * SECOND }, 6],
    ['hardly shorter', 4.97, {}, 5],
    ['shorter', 3, {}, 3],
    ['trimmed', 2, { sourceTotalDuration: 4 * SECOND }, 4],
    ['still to be made', 5, { sourceTotalDuration: 8 * SECOND, mediaUrl: undefined }, 5],
  ])('a slot of 5 s whose voice is %s gets its length', (_, length, fields, expected) => {
    const project = testProject(
      [5, 1],
      ...lanes([], [inSlot('s0', 'a', 'voice', 0, length, { mediaUrl: 'a.mp3', ...fields })]),
    )
    const tidied = tidy(project).project
    expect(slotsOf(tidied).map((slot) => slot.timelineDuration / SECOND)).toEqual([expected, 1])
    // The film's duration follows only a slot that shrinks: 3 + 1 gives 4 s. For 5 and 6 it is
    // expected to stay as it was.
    expect(tidied.duration).toBe(expected < 5 ? (expected + 1) * SECOND : project.duration)
    const locked = {
      ...project,
      tracks: project.tracks.map((track) => ({ ...track, locked: track.kind === 'storyboard' })),
    }
    expect(slotsOf(tidy(locked).project)[0]?.timelineDuration).toBe(5 * SECOND)
  })
})

test('texts and stickers outside the frame move inside, turned ones with all their corners', () => {
  const texts = [
    testClip('low', 'text', 0, 1, { textStyle: { ...defaultTextStyle(99), positionX: 50 } }),
    testClip('turned', 'text', 1, 1, { textStyle: { ...defaultTextStyle(1), rotation: 90 } }),
    testClip('inside', 'text', 2, 1, { textStyle: defaultTextStyle(50) }),
  ]
  const style = { ...defaultStickerStyle(), positionX: 2, widthPercent: 40 }
  const stickers = makeTrack('s', 'sticker', '', 24, [testClip('wide', 'sticker', 0, 1, { stickerStyle: style })])
  const project = testProject([4], makeTrack('f', 'text', '', 24, texts), stickers)
  const { project: tidied, counts } = tidy(project)
  // The sticker counts among the texts.
  expect(counts).toEqual(only({ outOfBoundsTexts: 3 }))
  // The box is 8 percent high, so its centre can go no lower than 100 - 4 = 96.
  expect(clipOf(tidied, 'low').textStyle).toMatchObject({ positionX: 50, positionY: 96 })
  const { width } = textBoxSize('turned', defaultTextStyle())
  // Turned by 90 degrees, half the width reaches upwards. It is a percentage of 540 px and becomes
  // one of 960: a width of 20 would give 10 × 540 / 960 = 5.625.
  expect(clipOf(tidied, 'turned').textStyle?.positionY).toBeCloseTo((width / 2) * (540 / 960))
  expect(clipOf(tidied, 'wide').stickerStyle).toMatchObject({ positionX: 20, positionY: 50 })
  // An untouched clip stays the same object, even when others changed.
  expect(clipOf(tidied, 'inside')).toBe(clipOf(project, 'inside'))
})
