/*
 * Builds small timelines and seeded random projects, runs generatePreviewVariants on them and
 * compares the films. The random projects check rules that hold whatever the timeline looks like,
 * while the small ones pin exact numbers. Timelines are kept in ticks, 120000 to the second, and
 * films in seconds, so expected values are in seconds. A clip's asset id is "asset-" plus its id
 * unless a test sets another, which is how films are traced back to clips.
 */
import { describe, expect, test } from 'vitest'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import type { PreviewVariant } from '../../../common/records/variant'
import { defaultStickerStyle, defaultTextStyle } from '../document/clip-defaults'
import { clearEditTrackClips, withoutDisabledClips } from '../document/clone'
import { groupBy } from '../document/group-by'
import { clipEnd } from '../document/lookup'
import { secondsToTicks, ticksToSeconds } from '../document/time'
import { deepFreeze } from '../testing/freeze'
import { randomProject } from '../testing/random-project'
import { testClip, testProject } from '../testing/small-project'
import { compositeLaneTrack } from '../tracks/composite-group'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { countPreviewCombinations } from './counts'
import { generatePreviewVariants } from './generate'
import { fnv1a32 } from './random'

const media = { mediaUrl: 'https://media.example/a.mp4' }
const inSlot = (slot: string, fields: Partial<MixClip> = {}) => ({ storyboardClipId: slot, ...media, ...fields })
const videos = (id: string, ...clips: MixClip[]): MixTrack => makeTrack(id, 'video', '', 42, clips)
/**
 * The shared group id ties the subtitles to their voices. The audio lane's id ends in "-v", which
 * the muting check further down relies on.
 */
const lanes = (group: string, texts: MixClip[], voices: MixClip[]): MixTrack[] => [
  makeVoiceLane('subtitle', `${group}-t`, group, '', 24, texts),
  makeVoiceLane('audio', `${group}-v`, group, '', 34, voices),
]
const voice = (id: string, slot: string, start: number, length: number, fields: Partial<MixClip> = {}) =>
  testClip(id, 'voice', start, length, inSlot(slot, fields))
/**
 * For timelines that must give exactly one film. Freezing the project also proves that generating
 * leaves its input untouched.
 */
const only = (project: MixProject, options = {}): PreviewVariant => {
  const [variant, ...others] = generatePreviewVariants(deepFreeze(project), options)
  expect(others).toEqual([])
  return variant ?? expect.fail('no variant')
}
const close = (seconds: number) => expect.closeTo(seconds, 6)
const timesOf = (clips: readonly { timelineStart: number; timelineDuration: number }[] = []) =>
  clips.map((clip) => [clip.timelineStart, clip.timelineDuration])

/** Six slots with up to four videos each, two voices and two pieces of music. */
function batchProject(): MixProject {
  const slots = [3, 2, 4, 3, 2, 5]
  // Running sums: the lengths 3, 2, 4, 3, 2 and 5 start at 0, 3, 5, 9, 12 and 14, so the slots
  // follow each other without gaps.
  const starts = slots.map((_, index) => slots.slice(0, index).reduce((sum, length) => sum + length, 0))
  const clips = (id: string, kind: MixClip['kind'], isThere: (slot: number) => boolean) =>
    slots.flatMap((length, slot) =>
      isThere(slot) ? [testClip(`${id}${slot}`, kind, starts[slot] ?? 0, length, inSlot(`s${slot}`))] : [],
    )
  const music = ['m', 'n'].map((id) => makeTrack(id, 'bgm', '', 36, [testClip(id, 'audio', 0, 9, { mediaUrl: id })]))
  // Track number t has a video in the slots where slot % 4 >= t, so the six slots offer 1, 2, 3,
  // 4, 1 and 2 videos. The second voice lane deliberately has nothing in slot 2.
  return testProject(
    slots,
    ...['a', 'b', 'c', 'd'].map((id, track) => videos(id, ...clips(id, 'video', (slot) => slot % 4 >= track))),
    ...lanes(
      'g',
      [],
      clips('v', 'voice', () => true),
    ),
    ...lanes(
      'h',
      [],
      clips('w', 'voice', (slot) => slot !== 2),
    ),
    ...music,
  )
}

test('a project yields the same batch on every machine, and another one for another salt', () => {
  const project = deepFreeze(batchProject())
  // One factor per slot, 48 in all. The two voices and two pieces of music do not multiply it.
  expect(countPreviewCombinations(project)).toBe(1 * 2 * 3 * 4 * 1 * 2)
  const hashes = [0, 1].map((salt) => {
    const batch = generatePreviewVariants(project, { maxVariants: 24, salt })
    expect(generatePreviewVariants(project, { maxVariants: 24, salt })).toEqual(batch)
    // 24 of the 48 picture combinations are wanted, and none may come twice while unused ones
    // remain.
    expect(new Set(batch.map(({ combination }) => combination.videoIndexes.join())).size).toBe(24)
    return fnv1a32(JSON.stringify(batch.map(({ combination }) => combination)))
  })
  // Pinned values: changing the drawing order, the random numbers, batchProject or even the order
  // of keys in a combination changes these hashes, and with them the films that existing projects
  // give.
  expect(hashes).toEqual([1761407486, 2546328090])
  // NaN falls back to the default of 200, but the batch ends at 48, when the picture combinations
  // are used up.
  expect(generatePreviewVariants(project, { maxVariants: Number.NaN })).toHaveLength(48)
})

test('a film has all the music of one track, whichever pieces that was cut into', () => {
  const song = (id: string, start: number, length: number, fields: Partial<MixClip> = {}) =>
    testClip(id, 'audio', start, length, { mediaUrl: id, ...fields })
  // Out of order on purpose: the film has to list them by start time. The second piece of x begins
  // 4 seconds into its source, so the song resumes after y.
  const pieces = [song('x', 6, 3, { sourceStart: secondsToTicks(4) }), song('x', 0, 4), song('y', 4, 2)]
  const project = batchProject()
  const [cut, other] = project.tracks.filter(({ kind }) => kind === 'bgm')
  if (!cut || !other) throw new Error('No music')
  cut.clips = pieces
  // Neither a track with the same pieces nor an empty one may become a further choice, so the
  // music indexes below stay 0 and 1.
  project.tracks.push({ ...cut, id: 'again' }, { ...cut, id: 'empty', clips: [] })
  // Keyed by music index, so each choice is kept once however many of the 24 films use it.
  const heard = new Map(
    generatePreviewVariants(project, { maxVariants: 24 }).map(({ combination, bgmClips = [] }) => [
      combination.bgmIndex,
      bgmClips.map(({ file, timelineStart, sourceStart }) => [file, timelineStart, sourceStart]),
    ]),
  )
  expect([...heard].sort(([a], [b]) => a - b)).toEqual([
    [
      0,
      [
        ['x', 0, 0],
        ['y', 4, 0],
        ['x', 6, 4],
      ],
    ],
    [1, [['n', 0, 0]]],
  ])
})

test('what the edit track shows changes no film', () => {
  for (let seed = 0; seed < 60; seed++) {
    const project = deepFreeze(randomProject(seed))
    const films = generatePreviewVariants(project, { maxVariants: 4 })
    // Clearing the edit track must make no difference, otherwise merely looking at a variant there
    // would alter the next batch.
    expect(films, `seed ${seed}`).toEqual(generatePreviewVariants(clearEditTrackClips(project), { maxVariants: 4 }))
  }
})

test('pictures cover the film without gaps and carry their texts, voices are spoken to their end', () => {
  for (let seed = 0; seed < 60; seed++) {
    const project = deepFreeze(randomProject(seed))
    // Looked up by asset id, because that is what an audio clip carries as its materialId.
    // Disabled clips are dropped here as the generator drops them.
    const voices = new Map(
      withoutDisabledClips(project)
        .tracks.filter((track) => track.voiceLane === 'audio')
        .flatMap((track) => track.clips)
        .map((clip) => [clip.assetId, clip]),
    )
    for (const compositionMode of ['voice', 'visual'] as const) {
      for (const variant of generatePreviewVariants(project, { maxVariants: 8, compositionMode })) {
        let end = 0
        for (const segment of variant.segments) {
          // Each segment has to start where the one before it ended; the first starts at 0.
          expect(segment.timelineStart).toBeCloseTo(end, 6)
          end += segment.durationSeconds
        }
        // The film may outlast its pictures, because clips of the composite group keep their own
        // times.
        expect(variant.durationSeconds).toBeGreaterThanOrEqual(end - 1e-6)
        // Texts of the composite group are exempt: they are not cut to the segments. The others
        // must lie wholly inside one segment, a text over a cut being split into pieces.
        for (const text of variant.textClips.filter(({ id }) => !id.startsWith('composite-'))) {
          const inside = variant.segments.some(
            ({ timelineStart, durationSeconds }) =>
              text.timelineStart >= timelineStart - 1e-6 &&
              text.timelineStart + text.timelineDuration <= timelineStart + durationSeconds + 1e-6,
          )
          expect(inside, `seed ${seed}: ${text.id}`).toBe(true)
        }
        // In visual mode the pictures set the length and a voice may lose words, so the checks
        // below hold for voice mode alone.
        if (compositionMode === 'visual') continue
        // A voice that runs over cuts comes in several pieces with the same materialId; together
        // they must last as long as the clip.
        const spoken = groupBy(variant.audioClips ?? [], ({ materialId }) => materialId)
        for (const [id, pieces] of spoken) {
          const clip = voices.get(id) ?? expect.fail(id)
          const seconds = pieces.reduce((sum, piece) => sum + piece.durationSeconds, 0)
          // Not exact, because placeVoice drops pieces of 0.01 seconds or less.
          expect(Math.abs(seconds - ticksToSeconds(clip.timelineDuration)), `seed ${seed}: ${id}`).toBeLessThan(0.02)
        }
        for (const [slotId, segments] of groupBy(variant.segments, (segment) => segment.storyboardClipId)) {
          const clips = [...spoken.keys()].flatMap((id) => voices.get(id) ?? [])
          const heard = clips.filter((clip) => clip.storyboardClipId === slotId)
          if (heard.length === 0) continue
          const slot = project.tracks.flatMap((track) => track.clips).find((clip) => clip.id === slotId)
          // Measured from the start of the slot, not of the voice: a voice from 1 to 4 in a slot
          // that starts at 0 needs 4 seconds of pictures.
          const extent = Math.max(...heard.map(clipEnd)) - (slot?.timelineStart ?? 0)
          const shown = segments.reduce((sum, segment) => sum + segment.durationSeconds, 0)
          // The pictures of a slot last as long as its voices need, but at least 0.05 seconds.
          expect(shown, `seed ${seed}: ${slotId}`).toBeCloseTo(Math.max(0.05, ticksToSeconds(extent)), 4)
        }
      }
    }
  }
})

describe('pictures under a voice', () => {
  // Rows hold id, length, speed, frozen seconds and source seconds. Only slot s0 has a video, so
  // the rows describe that slot.
  const shown = (clips: MixClip[], voiceSeconds: number, options = {}) =>
    only(
      testProject([5, 1], videos('a', ...clips), ...lanes('g', [], [voice('v', 's0', 0, voiceSeconds)])),
      options,
    ).segments.map(({ materialId, durationSeconds, playbackSpeed, freezeSeconds = 0, sourceDuration }) => [
      materialId.replace('asset-', ''),
      close(durationSeconds),
      close(playbackSpeed),
      close(freezeSeconds),
      sourceDuration,
    ])
  const clip = (id: string, start: number, length: number, fields: Partial<MixClip> = {}) =>
    testClip(id, 'video', start, length, inSlot('s0', fields))
  const total = (seconds: number) => ({ sourceTotalDuration: secondsToTicks(seconds) })
  // Both clips fill 4 seconds and use their whole source, 2 seconds at half speed or 8 at double
  // speed, so neither can go on in its source.
  const slow = { speed: 0.5, sourceDuration: secondsToTicks(2), ...total(2) }
  const fast = { speed: 2, sourceDuration: secondsToTicks(8), ...total(8) }

  // A video too short for its voice is slowed first, to 0.5 at the slowest, then goes on in its
  // source, and is held last. Two seconds under a voice of 7 last 4 at half speed and are held for
  // 3; with 6 seconds of source they use 3.5 and need no hold. Eight source seconds over 5 give
  // speed 1.6. With two videos the last one takes up the difference, but a remainder of 0.02
  // seconds is too short to show, so the first is stretched over it.
  test.each<[string, MixClip[], number, unknown[][]]>([
    ['is cut', [clip('a', 0, 5)], 3, [['a', 3, 1, 0, undefined]]],
    ['is slowed down', [clip('a', 0, 5)], 7, [['a', 7, 5 / 7, 0, 5]]],
    ['is held when that is not enough', [clip('a', 0, 2)], 7, [['a', 7, 0.5, 3, 2]]],
    ['goes on in its source', [clip('a', 0, 2, total(6))], 7, [['a', 7, 0.5, 0, 3.5]]],
    ['stays as slow as it was made', [clip('a', 0, 4, slow)], 5, [['a', 5, 0.5, 1, 2]]],
    ['slows down from its own speed', [clip('a', 0, 4, fast)], 5, [['a', 5, 1.6, 0, 8]]],
    [
      'leaves the rest to the last one',
      [clip('a', 0, 2), clip('b', 2, 2)],
      5,
      [
        ['a', 2, 1, 0, undefined],
        ['b', 3, 2 / 3, 0, 2],
      ],
    ],
    ['leaves nothing', [clip('a', 0, 3), clip('b', 3, 2)], 2.9, [['a', 2.9, 1, 0, undefined]]],
    ['leaves less than can be seen', [clip('a', 0, 3), clip('b', 3, 2)], 3.02, [['a', 3.02, 3 / 3.02, 0, 3]]],
  ])('a video %s', (_, clips, voiceSeconds, expected) => {
    // Length, speed and freeze already have their tolerance on the shown side. The source seconds
    // get theirs here, so that undefined can still be compared as undefined.
    const wanted = expected.map(([id, length, speed, freeze, source]) => [
      id,
      length,
      speed,
      freeze,
      source === undefined ? undefined : close(source as number),
    ])
    expect(shown(clips, voiceSeconds)).toEqual(wanted)
  })
})

describe('what a slot offers', () => {
  const clip = (id: string, start: number, length: number, fields: Partial<MixClip> = {}) =>
    testClip(id, 'video', start, length, inSlot('s0', fields))
  // One string per film, its videos in playing order: "ab" is one film with both, "a" and "b" are
  // two films. Sorting makes the result independent of the drawing order.
  const offers = (...tracks: MixTrack[]) => {
    const batch = generatePreviewVariants(testProject([6], ...tracks), { compositionMode: 'visual' })
    return batch
      .map(({ segments }) => segments.map(({ materialId }) => materialId.replace('asset-', '')).join(''))
      .sort()
  }
  // Gives clip x the asset of a, so that it counts as the same video and also prints as "a".
  const same = { assetId: 'asset-a' }

  // Videos join into a row only if one starts where the other has ended; b starting at 1 while a
  // runs until 3 makes two alternatives. A hidden clip of length 0 is still offered on its own
  // when it has a placementMaxDuration. When nothing usable is left, the batch is empty rather
  // than a film without pictures.
  test.each<[string, MixTrack[], string[]]>([
    ['videos in a row play in a row', [videos('t', clip('a', 0, 3), clip('b', 3, 3))], ['ab']],
    [
      'videos over each other are alternatives',
      [videos('t', clip('a', 0, 3)), videos('u', clip('b', 0, 3))],
      ['a', 'b'],
    ],
    ['those of one track too', [videos('t', clip('a', 0, 3), clip('b', 1, 3))], ['a', 'b']],
    [
      'one without room is an alternative',
      [videos('t', clip('a', 0, 6), clip('b', 6, 0, { storyboardHidden: true, placementMaxDuration: 120000 }))],
      ['a', 'b'],
    ],
    ['equal ones count once', [videos('t', clip('a', 0, 3)), videos('u', clip('x', 0, 3, same))], ['a']],
    [
      'a shared beginning stays with both ends',
      [videos('t', clip('a', 0, 3), clip('b', 3, 3)), videos('u', clip('x', 0, 3, same), clip('c', 3, 3))],
      ['ab', 'ac'],
    ],
    [
      'what is off, hidden or without media is left out',
      [
        videos('t', clip('a', 0, 3, { disabled: true })),
        { ...videos('u', clip('b', 0, 3)), visible: false },
        videos('v', clip('c', 0, 3, { mediaUrl: undefined })),
      ],
      [],
    ],
  ])('%s', (_, tracks, expected) => {
    expect(offers(...tracks)).toEqual(expected)
  })
})

test('voices are drawn slot by slot, or taken by turns', () => {
  const project = batchProject()
  const heard = (voiceRule: 'random' | 'ordered') =>
    generatePreviewVariants(project, { maxVariants: 6, voiceRule }).map(({ audioClips, combination }) => ({
      voices: new Set(audioClips?.map(({ materialId }) => materialId.slice(6, 7))),
      indexes: combination.voiceIndexes,
    }))
  const turns = heard('ordered')
  // Film 1 takes w in all slots. Slot 2 has no w and stays silent there instead of borrowing v,
  // although its index is 1 like the others.
  expect(turns.map(({ voices }) => [...voices].join())).toEqual(['v', 'w', 'v', 'w', 'v', 'w'])
  expect(turns[1]?.indexes).toEqual([1, 1, 1, 1, 1, 1])
  // Drawing per slot has to mix both lanes in at least one of the six films.
  expect(heard('random').some(({ voices }) => voices.size === 2)).toBe(true)
})

test('a voice goes on over a cut, and in step with its subtitles', () => {
  // The voice runs from 2 to 7 over the cut at 5. At speed 1.5 its 5 seconds use 7.5 seconds of
  // source, starting at 1.
  const project = testProject(
    [2, 6],
    videos(
      'a',
      testClip('x', 'video', 2, 3, inSlot('s1')),
      testClip('y', 'video', 5, 3, inSlot('s1')),
      testClip('z', 'video', 0, 2, inSlot('s0')),
    ),
    ...lanes(
      'g',
      [testClip('one', 'text', 2, 4, inSlot('s1')), testClip('two', 'text', 6, 1, inSlot('s1'))],
      [voice('v', 's1', 2, 5, { speed: 1.5, sourceStart: 120000, sourceDuration: secondsToTicks(7.5) })],
    ),
  )
  const variant = only(project)
  // The voice ends at 7, a second before its slot does, so the last picture is cut from 3 seconds
  // to 2.
  expect(
    timesOf(variant.segments.map((segment) => ({ ...segment, timelineDuration: segment.durationSeconds }))),
  ).toEqual([
    [0, 2],
    [2, 3],
    [5, 2],
  ])
  // The first piece uses 3 * 1.5 = 4.5 source seconds, so the second begins at 1 + 4.5 = 5.5 and
  // no word is lost or repeated. The first piece fades out because the voice goes on after it.
  expect(variant.audioClips).toMatchObject([
    { startSeconds: 2, durationSeconds: 3, sourceStart: 1, speed: 1.5, fadeOutSeconds: 0.12 },
    { startSeconds: 5, durationSeconds: 2, sourceStart: 5.5 },
  ])
  // The subtitle from 2 to 6 is split at the cut, 3 seconds and 1. Both pieces share an id, which
  // ends in the index of the slot.
  expect(variant.textClips.map((text) => [text.id, text.timelineStart, text.timelineDuration])).toEqual([
    ['one-1', 2, 3],
    ['one-1', 5, 1],
    ['two-1', 6, 1],
  ])
  // A muted voice still sets the lengths: pictures and subtitles stay as they were and just the
  // audio goes.
  const silent = { ...project, tracks: project.tracks.map((track) => ({ ...track, muted: track.id === 'g-v' })) }
  const { audioClips, ...rest } = variant
  expect(only(silent)).toEqual(rest)
  expect(audioClips).toHaveLength(2)
})

test('pictures that begin late in their slot leave out no word', () => {
  const picture = testClip('x', 'video', 1, 3, inSlot('s0'))
  // The slot and its voice start at 0, but the picture does not start until 1.
  const project = testProject([4], videos('a', picture), ...lanes('g', [], [voice('v', 's0', 0, 4)]))
  expect(only(project).audioClips).toMatchObject([{ startSeconds: 0, durationSeconds: 4, sourceStart: 0 }])
  const visual = only(project, { compositionMode: 'visual' })
  // Here the film starts with the picture, at second 1 of the timeline, so the first second of the
  // voice is skipped.
  expect(visual.audioClips).toMatchObject([{ startSeconds: 0, durationSeconds: 3, sourceStart: 1 }])
})

test('the own sound of a video gives way to the voice taken from it, unless the user decided', () => {
  const own = (id: string, slot: number, fields = {}) =>
    testClip(id, 'video', slot, 1, inSlot(`s${slot}`, { assetId: 'task-7-video', ...fields }))
  // Video and voice belong together through the common "task-7" in their asset ids. Slot 0 has
  // such a voice and is muted, slot 1 has one too but carries the manual override, and slot 2 has
  // no voice to give way to.
  const project = testProject(
    [1, 1, 1],
    videos('a', own('a', 0), own('b', 1, { audioManualOverride: true }), own('c', 2)),
    ...lanes(
      'g',
      [],
      [0, 1].map((slot) => voice(`v${slot}`, `s${slot}`, slot, 1, { assetId: 'task-7-voice' })),
    ),
  )
  expect(only(project).segments.map(({ muted }) => muted)).toEqual([true, false, false])
})

test('each variant shows one group of free texts, and those that belong to no group', () => {
  const free = (id: string, group: string) => ({
    ...makeTrack(id, 'text', '', 24, [testClip(id, 'text', 1, 3)]),
    textGroupId: group,
  })
  const stray = makeVoiceLane('subtitle', 'l', 'g', '', 24, [testClip('stray', 'text', 0, 1)])
  // Three alternative videos make three films for two text groups, so one group has to come round
  // again.
  const tracks = ['a', 'b', 'c'].map((id) => videos(id, testClip(id, 'video', 0, 4, inSlot('s0'))))
  const batch = generatePreviewVariants(
    testProject([4], ...tracks, free('f', '1'), free('g', '2'), free('h', '1'), stray),
  )
  const texts = batch.map(({ textClips }) => textClips.map(({ text }) => text).join())
  // Which group comes first is left open, hence the sorting; the third film must repeat the first.
  // Tracks f and h share group 1 and appear together, while the stray text is in all three films.
  expect([texts.slice(0, 2).sort(), texts[2]]).toEqual([['stray,f,h', 'stray,g'], texts[0]])
  expect(batch[0]?.textClips.every(({ noDubbing }) => noDubbing)).toBe(true)
})

test('a timeline without slots gives one film of all its videos, with the subtitles of its first voice', () => {
  // The clips name a slot that does not exist, and x precedes y on the track although it plays
  // later.
  const project = testProject(
    [],
    videos('a', testClip('x', 'video', 2, 2, media), testClip('y', 'video', 0, 2, media)),
    ...lanes('h', [testClip('other', 'text', 0, 1, inSlot('gone'))], []),
    ...lanes('g', [testClip('said', 'text', 1, 2, inSlot('gone'))], [voice('v', 'gone', 0, 2)]),
  )
  const variant = only(project)
  // Lane h comes first but has no voice, so its text is left out in favour of lane g. The text
  // from 1 to 3 crosses the cut at 2 and therefore appears twice.
  expect(variant.segments.map(({ materialId }) => materialId)).toEqual(['asset-y', 'asset-x'])
  expect(variant.textClips.map(({ text, noDubbing }) => [text, noDubbing])).toEqual([
    ['said', undefined],
    ['said', undefined],
  ])
  expect(variant.audioClips).toBeUndefined()
})

test('transitions take at most half of the shorter neighbour, and none leads into the film', () => {
  const project = testProject(
    [1, 4],
    videos('a', testClip('x', 'video', 0, 1, inSlot('s0')), testClip('y', 'video', 1, 4, inSlot('s1'))),
  )
  for (const track of project.tracks.filter(({ kind }) => kind === 'storyboard')) {
    for (const slot of track.clips) slot.transition = { type: 'fade', durationSeconds: 2 }
  }
  // The 2 seconds asked for shrink to half of the 1 second segment. The first segment has nothing
  // before it and gets 0.
  expect(only(project).segments.map(({ transitionSeconds }) => transitionSeconds)).toEqual([0, 0.5])
})

test('the composite group keeps its times and is placed on the video below it', () => {
  const project = testProject([2], videos('a', testClip('x', 'video', 0, 2, inSlot('s0'))))
  // Half size, moved right by 10 and turned by 90 degrees: the text and sticker shown over this
  // video have to follow all of it.
  const videoTransform = { scale: 50, x: 10, y: 0, opacity: 80, rotation: 90 }
  const lane = (role: 'video' | 'text' | 'sticker', ...clips: MixClip[]) => ({
    ...compositeLaneTrack(project, role),
    clips,
  })
  const stickerStyle = { ...defaultStickerStyle(), positionX: 90 }
  project.tracks.push(
    lane('video', testClip('pip', 'video', 1, 2, { ...media, videoTransform })),
    lane('text', testClip('字', 'text', 1, 1, { textStyle: { ...defaultTextStyle(50), fontSize: 40 } })),
    lane(
      'sticker',
      testClip('on', 'sticker', 1, 1, { ...media, stickerStyle }),
      testClip('off', 'sticker', 4, 1, { ...media, stickerStyle }),
    ),
  )
  const variant = only(project)
  // The pictures end at 2, but the sticker that starts at 4 lasts until 5 and extends the film.
  expect(variant.durationSeconds).toBe(5)
  // The size is halved from 40 to 20, the middle moves from 50 to 60, and rotation and opacity
  // come from the video.
  expect(variant.textClips).toMatchObject([
    {
      id: 'composite-text-字',
      timelineStart: 1,
      noDubbing: true,
      style: { fontSize: 20, letterSpacing: 1.5, positionX: 60, rotation: 90, opacity: 0.8 },
    },
  ])
  const [on, off] = variant.stickerClips ?? []
  // 40 % of the frame's width, halved and turned upright.
  expect(on?.style).toMatchObject({ positionX: close(60), positionY: close(50 + (20 * 540) / 960), widthPercent: 15 })
  // The video below ended at 3, so this sticker has no rotation to follow, and its distance from
  // the middle is scaled by 2/3.
  expect(off?.style).toMatchObject({ positionX: close(50 + (40 * 2) / 3), rotation: 0, widthPercent: close(20) })
})
