/*
 * Checks the way from a variant's texts to voice clips: sentences and their rooms, speeds, the
 * gaps left to the old voice, and the turns of voices.
 */
import { expect, test } from 'vitest'
import { segment, text, variant, voice } from '../testing/small-variants'
import { assignVoices, buildVoicePool } from './assign-voices'
import { dubbedClips, uncoveredSpans } from './dubbed-clips'
import { dubbingSentences } from './sentences'

/**
 * Sources as the dubbing delivers them, keyed by voice and text, such as "3|a".
 */
const spoken = (sentences: Record<string, number>, voiceId = 3) =>
  new Map(
    Object.entries(sentences).map(([words, durationSeconds]) => [
      `${voiceId}|${words}`,
      { url: `${words}.mp3`, materialId: words, durationSeconds },
    ]),
  )
/** Two shots of 4 and 6 seconds. */
const segments = [
  segment('s1', 'a', { durationSeconds: 4 }),
  segment('s2', 'b', { durationSeconds: 6, timelineStart: 4 }),
]
/**
 * Lengths are rounded to three decimals, so that 2 / 1.2 can be compared as 1.667.
 */
const clipsOf = (clips: ReturnType<typeof dubbedClips>) =>
  clips?.map(({ materialId, startSeconds, durationSeconds, speed, sourceStart }) => [
    ...[materialId, startSeconds, Number(durationSeconds.toFixed(3)), speed, sourceStart],
  ])

test('a sentence may last until the next one, but not into the next shot', () => {
  // Given out of order on purpose. "a" may last until "b" at 2; "b" ends with its shot at 4,
  // though "c" starts at 5; "c" is cut from 9 seconds to the 5 that remain.
  const textClips = [text('b', 2, 1), text('a', 0, 1), { ...text('title', 0, 9), noDubbing: true }, text('c', 5, 9)]
  const rooms = dubbingSentences(variant(1, { segments, textClips })).map((sentence) => Object.values(sentence))
  expect(rooms).toEqual([
    ['a', 0, 1, 2],
    ['b', 2, 1, 2],
    ['c', 5, 5, 5],
  ])
})

test('a text that a cut divides is one sentence', () => {
  // Both pieces share an id and a text, so they join to 3–6. The shot that holds this end lasts
  // until 10, which leaves 7 seconds.
  const pieces = [text('a', 3, 1), { ...text('a', 4, 2), id: text('a', 3).id }]
  expect(dubbingSentences(variant(1, { segments, textClips: pieces }))).toMatchObject([
    { startSeconds: 3, durationSeconds: 3, limitSeconds: 7 },
  ])
})

// The room is 4 because the shot ends there, not the text. 20 s would need speed 5, but 4 is the
// most, so the clip is cut at its room. A length of 0 keeps the asked speed and fills the room.
test.each([
  // asked speed, length of the audio, speed and length in a room of 4 s
  [1, 6, 1.5, 4],
  [1, 20, 4, 4],
  [1, 2, 1, 2],
  [1.2, 2, 1.2, 1.667],
  [1.2, 0, 1.2, 4],
])('at speed %d, %d s of speech', (asked, length, speed, duration) => {
  const spokenOnce = variant(1, { segments, textClips: [text('a', 0, 3)] })
  expect(clipsOf(dubbedClips(spokenOnce, 3, asked, spoken({ a: length })))).toEqual([['a', 0, duration, speed, 0]])
})

test('sentences that failed keep their own voice, where no other speaks', () => {
  const narrated = variant(1, {
    segments,
    textClips: [text('a', 0, 2), text('b', 2, 2)],
    audioClips: [voice('own', 0, 4, 2)],
  })
  // "b" has no audio, so the old voice returns from 2 to 4. It runs at speed 2, so 2 seconds into
  // the clip lie 4 seconds into its source.
  expect(clipsOf(dubbedClips(narrated, 3, 1, spoken({ a: 2 })))).toEqual([
    ['a', 0, 2, 1, 0],
    ['own', 2, 2, 2, 4],
  ])
  expect(dubbedClips(narrated, 3, 1, spoken({ other: 2 }))).toBe(undefined)
  expect(dubbedClips(variant(1, { segments }), 3, 1, spoken({ a: 2 }))).toBe(undefined)
  // "x" and "y" overlap and leave no gap between them. "z" reaches past the window, so nothing
  // remains after it.
  expect(uncoveredSpans([0, 5], [voice('x', 1, 1), voice('y', 1.5, 2), voice('z', 4.995, 1)])).toEqual([
    [0, 1],
    [3.5, 4.995],
  ])
})

test('voices go round by turns, in an order that their seed decides', () => {
  // Voice 5 has no sentence and drops out, the second 3 is a duplicate, and 0 for the old voice is
  // added last.
  const pool = buildVoicePool([3, 5, 3, 7], new Map([...spoken({ a: 1 }), ...spoken({ a: 1 }, 7)]))
  expect(pool).toEqual([3, 7, 0])
  const voiceAt = assignVoices(pool, 'project|1')
  const turn = [0, 1, 2].map(voiceAt)
  expect(turn.toSorted()).toEqual([0, 3, 7])
  expect([3, 4, 5].map(voiceAt)).toEqual(turn)
  expect([0, 1, 2].map(assignVoices(pool, 'project|1'))).toEqual(turn)
})
