import { expect, test } from 'vitest'
import { type FilmSound, loudnessAt, soundLines } from './film-sounds'

const FILM_SECONDS = 9
const piece = (timelineStart: number, fields: Partial<FilmSound> = {}): FilmSound => ({
  ...{ kind: 'voice', file: 'words', timelineStart, timelineDuration: 2, sourceStart: timelineStart },
  ...{ speed: 1, volume: 100, ...fields },
})
const song = (file: string, timelineStart: number, timelineDuration: number): FilmSound =>
  piece(timelineStart, { kind: 'music', file, timelineDuration, sourceStart: 0, fadeOutSeconds: 1 })

test.each<[string, FilmSound[], string]>([
  ['a cut, with the pieces in any order', [piece(2.01, { sourceStart: 2.01 }), piece(0.01)], '0.01+4'],
  ['a sliver that was left out', [piece(0), piece(2.009)], '0+4.009'],
  ['a fast one', [piece(0, { speed: 2 }), piece(2, { speed: 2, sourceStart: 4.06 })], '0+4'],
  ['something cut out', [piece(0), piece(2, { sourceStart: 2.1 })], '0+2 2+2'],
  ['a pause', [piece(0), piece(2.5)], '0+2 2.5+2'],
  ['a transition between', [piece(0), piece(2, { fadeInSeconds: 0.5 })], '0+2 2+2'],
  ['beyond the end of the film', [song('a', 8, 5), song('b', 9, 5)], '8+1'],
])('pieces of a recording: %s', (_name, sounds, spans) => {
  const lines = soundLines(sounds, FILM_SECONDS)
  expect(lines.map(({ timelineStart, timelineDuration }) => `${timelineStart}+${timelineDuration}`).join(' ')).toBe(
    spans,
  )
})

const after = (before: FilmSound, seconds: number, volume: number): FilmSound => {
  const timelineStart = before.timelineStart + before.timelineDuration
  return { ...before, timelineStart, timelineDuration: seconds, sourceStart: before.timelineDuration, volume }
}
const first = song('a', 0, 4)
/** How loud each song is at some times. */
test.each<[string, FilmSound[], Record<number, string>]>([
  ['cut and turned down', [first, after(first, 2, 50)], { 3.5: '1', 4: '0.5', 5.5: '0.25' }],
  ['one after the other', [first, song('b', 4, 4)], { 2: '1 0', 3.5: '0.5 0', 4: '0 1' }],
  ['one over the other for a while', [first, song('b', 2, 4)], { 1: '1 0', 2: '0.5 0.5', 4: '0 1' }],
  ['ending with the film', [song('a', 6, 10)], { 7.9: '1', 8.5: '0.5' }],
])('music, %s', (_name, sounds, levels) => {
  const lines = soundLines(sounds, FILM_SECONDS)
  for (const [time, wanted] of Object.entries(levels)) {
    const heard = lines.map((line) => (Number(time) < line.timelineStart ? 0 : loudnessAt(line, Number(time))))
    expect(heard.map((loudness) => Math.round(loudness * 1000) / 1000).join(' '), `at ${time} s`).toBe(wanted)
  }
})
