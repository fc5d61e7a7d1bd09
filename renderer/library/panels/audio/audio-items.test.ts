import { expect, test } from 'vitest'
import { cloudAudioPayload, libraryMusicPayload, MUSIC_DURATION_FILTERS, matchesDurationFilter } from './audio-items'

test('lengths fall into one range each; an unknown length into none', () => {
  const rangesOf = (seconds: number | undefined) =>
    MUSIC_DURATION_FILTERS.filter(({ id }) => matchesDurationFilter(seconds, id)).map(({ id }) => id)
  expect([0, 9.9, 10, 59.9, 60, undefined, Number.NaN].map(rangesOf)).toEqual([
    ['0-10'],
    ['0-10'],
    ['10-30'],
    ['30-60'],
    ['60+'],
    [],
    [],
  ])
  expect(matchesDurationFilter(undefined, null)).toBe(true)
})

test('a sound reaches the timeline with an address, from whichever field has one', () => {
  const sound = { id: 7, name: '鼓点.mp3', folder: false, parentId: 0, uploadType: 4, extension: 'mp3' } as const
  expect(cloudAudioPayload({ ...sound, url: 'u', indexJson: '{"duration":4}' })).toMatchObject({
    kind: 'music',
    id: '7',
    meta: 'mp3',
    file: 'u',
    preview: 'u',
    durationSec: 4,
  })
  expect(cloudAudioPayload(sound)).toBeUndefined()
  expect(libraryMusicPayload({ id: 'm', name: '窗台', preview: 'p' })).toMatchObject({ file: 'p', preview: 'p' })
})
