/*
 * Runs the rules for choosing tracks on small made-up tasks and compares addresses, gains and
 * starts with fixed numbers. The addresses are plain words, so a failed case shows at once which
 * sound was kept or dropped. The same tasks then go through the export, which has to differ from
 * the players in one case: when everything is turned down.
 */
import { expect, test } from 'vitest'
import type { CloneTask } from '../../../../common/records/clone'
import { buildResultTracks, mixRequestOf, parsePlaybackSettings } from './result-tracks'

const ORIGIN = { originAudioUrl: 'all', originVocalUrl: 'speech', originAccompUrl: 'music' }
const VOICE = { voiceAudioUrl: 'voice' }
const BGM = { bgmFile: { id: 1, name: 'song.mp3', url: 'song' } }
/**
 * Worked through: voice 50 / 50 * 1.5 = 1.5 and music 100 / 50 * 0.1 = 0.2. Original sounds stay
 * at 1 whatever is set here, and only the music carries the start of 3.
 */
const playback = { voiceVolume: 50, bgmVolume: 100, bgmStart: 3 }

test.each<[string, Partial<CloneTask>, (string | number | undefined)[][]]>([
  ['nothing replaced', ORIGIN, [['all', 1, undefined]]],
  [
    'a new voice',
    { ...ORIGIN, ...VOICE },
    [
      ['music', 1, undefined],
      ['voice', 1.5, undefined],
    ],
  ],
  [
    'new music',
    { ...ORIGIN, ...BGM },
    [
      ['speech', 1, undefined],
      ['song', 0.2, 3],
    ],
  ],
  [
    'both',
    { ...ORIGIN, ...VOICE, ...BGM },
    [
      ['voice', 1.5, undefined],
      ['song', 0.2, 3],
    ],
  ],
  ['a silent film', { ...ORIGIN, audio: 0 }, []],
  ['a film without tracks', {}, []],
])('what is heard with %s', (_name, task, heard) => {
  expect(buildResultTracks(task, playback).map(({ url, gain, offsetSec }) => [url, gain, offsetSec])).toEqual(heard)
})

test('a film whose tracks are turned down is silent as a file too', () => {
  const task = { id: 7, resultUrl: 'film', duration: 8, ...ORIGIN, ...VOICE, ...BGM } as CloneTask
  const silent = { voiceVolume: 0, bgmVolume: 0, bgmStart: 0 }
  expect(buildResultTracks(task, silent)).toEqual([])
  // An empty list is built again with the default volumes, and its first track, here the voice,
  // goes out at 0.0001.
  expect(mixRequestOf(task, silent)?.tracks).toEqual([{ url: 'voice', gain: 0.0001, startSec: 0 }])
  expect(mixRequestOf({ ...task, voiceAudioUrl: '', bgmFile: undefined, originAudioUrl: '' }, silent)?.tracks).toEqual(
    [],
  )
})

test('stored settings are brought into their range', () => {
  // The text '130' is read as a number and cut to 100, the missing music volume becomes 50, and -2
  // is raised to 0.
  const stored = { voiceVolume: '130', bgmStart: -2 }
  expect(parsePlaybackSettings({ playbackJson: JSON.stringify(stored) })).toEqual({
    voiceVolume: 100,
    bgmVolume: 50,
    bgmStart: 0,
  })
  // Broken JSON throws while it is parsed, which gives the defaults as a whole.
  expect(parsePlaybackSettings({ playbackJson: '{' })).toEqual({ voiceVolume: 50, bgmVolume: 50, bgmStart: 0 })
})
