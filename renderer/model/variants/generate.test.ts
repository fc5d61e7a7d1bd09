import { describe, expect, test } from 'vitest'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import type { PreviewVariant } from '../../../common/records/variant'
import { compositeLaneTrack } from '../build/composite-group'
import { withoutDisabledClips } from '../document/clone'
import { defaultStickerStyle, defaultTextStyle } from '../document/clip-defaults'
import { groupBy } from '../document/group-by'
import { clipEnd } from '../document/lookup'
import { deepFreeze } from '../testing/freeze'
import { randomProject } from '../testing/random-project'
import { testClip, testProject } from '../testing/small-project'
import { makeTrack } from '../tracks/make-track'
import { makeVoiceLane } from '../tracks/voice-groups'
import { secondsToTicks, ticksToSeconds } from '../units/time'
import { countPreviewCombinations } from './counts'
import { generatePreviewVariants } from './generate'
import { fnv1a32 } from './random'

const media = { mediaUrl: 'https://media.example/a.mp4' }
const inSlot = (slot: string, fields: Partial<MixClip> = {}) => ({ storyboardClipId: slot, ...media, ...fields })
const videos = (id: string, ...clips: MixClip[]): MixTrack => makeTrack(id, 'video', '', 42, clips)
const lanes = (group: string, texts: MixClip[], voices: MixClip[]): MixTrack[] => [
  makeVoiceLane('subtitle', `${group}-t`, group, '', 24, texts),
  makeVoiceLane('audio', `${group}-v`, group, '', 34, voices),
]
const voice = (id: string, slot: string, start: number, length: number, fields: Partial<MixClip> = {}) =>
  testClip(id, 'voice', start, length, inSlot(slot, fields))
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
  const starts = slots.map((_, index) => slots.slice(0, index).reduce((sum, length) => sum + length, 0))
  const clips = (id: string, kind: MixClip['kind'], isThere: (slot: number) => boolean) =>
    slots.flatMap((length, slot) =>
      isThere(slot) ? [testClip(`${id}${slot}`, kind, starts[slot] ?? 0, length, inSlot(`s${slot}`))] : [],
    )
  const music = ['m', 'n'].map((id) => makeTrack(id, 'bgm', '', 36, [testClip(id, 'audio', 0, 9, { mediaUrl: id })]))
  return testProject(
    slots,
    ...['a', 'b', 'c', 'd'].map((id, track) => videos(id, ...clips(id, 'video', (slot) => slot % 4 >= track))),
    ...lanes('g', [], clips('v', 'voice', () => true)),
    ...lanes('h', [], clips('w', 'voice', (slot) => slot !== 2)),
    ...music,
  )
}

test('a project yields the same batch on every machine, and another one for another salt', () => {
  const project = deepFreeze(batchProject())
  expect(countPreviewCombinations(project)).toBe(1 * 2 * 3 * 4 * 1 * 2)
  const hashes = [0, 1].map((salt) => {
    const batch = generatePreviewVariants(project, { maxVariants: 24, salt })
    expect(generatePreviewVariants(project, { maxVariants: 24, salt })).toEqual(batch)
    expect(new Set(batch.map(({ combination }) => combination.videoIndexes.join())).size).toBe(24)
    return fnv1a32(JSON.stringify(batch.map(({ combination }) => combination)))
  })
  expect(hashes).toEqual([0, 0])
})

test('pictures cover the film without gaps and carry their texts, voices are spoken to their end', () => {
  for (let seed = 0; seed < 60; seed++) {
    const project = deepFreeze(randomProject(seed))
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
          expect(segment.timelineStart).toBeCloseTo(end, 6)
          end += segment.durationSeconds
        }
        expect(variant.durationSeconds).toBeGreaterThanOrEqual(end - 1e-6)
        for (const text of variant.textClips.filter(({ id }) => !id.startsWith('composite-'))) {
          const inside = variant.segments.some(
            ({ timelineStart, durationSeconds }) =>
              text.timelineStart >= timelineStart - 1e-6 &&
              text.timelineStart + text.timelineDuration <= timelineStart + durationSeconds + 1e-6,
          )
          expect(inside, `seed ${seed}: ${text.id}`).toBe(true)
        }
        if (compositionMode === 'visual') continue
        const spoken = groupBy(variant.audioClips ?? [], ({ materialId }) => materialId)
        for (const [id, pieces] of spoken) {
          const clip = voices.get(id) ?? expect.fail(id)
          const seconds = pieces.reduce((sum, piece) => sum + piece.durationSeconds, 0)
          expect(Math.abs(seconds - ticksToSeconds(clip.timelineDuration)), `seed ${seed}: ${id}`).toBeLessThan(0.02)
        }
        for (const [slotId, segments] of groupBy(variant.segments, (segment) => segment.storyboardClipId)) {
          const clips = [...spoken.keys()].flatMap((id) => voices.get(id) ?? [])
          const heard = clips.filter((clip) => clip.storyboardClipId === slotId)
          if (heard.length === 0) continue
          const slot = project.tracks.flatMap((track) => track.clips).find((clip) => clip.id === slotId)
          const extent = Math.max(...heard.map(clipEnd)) - (slot?.timelineStart ?? 0)
          const shown = segments.reduce((sum, segment) => sum + segment.durationSeconds, 0)
          expect(shown, `seed ${seed}: ${slotId}`).toBeCloseTo(Math.max(0.05, ticksToSeconds(extent)), 4)
        }
      }
    }
  }
})

describe('pictures under a voice', () => {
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
  const slow = { speed: 0.5, sourceDuration: secondsToTicks(2), ...total(2) }
  const fast = { speed: 2, sourceDuration: secondsToTicks(8), ...total(8) }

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
