import { expect, test } from 'vitest'
import { matchingVoices, variantCap, variantCountOf } from './batch-preview-choice'

test.each([
  ['', 37],
  ['0', 37],
  ['-3', 37],
  ['2.6', 3],
  ['80', 37],
  ['abc', 37],
])('"%s" of at most 37 means %d', (text, count) => expect(variantCountOf(text, 37)).toBe(count))

test('there is always one variant to make, and never more than a thousand', () => {
  expect([0, 37, 5000, undefined].map((combinations) => variantCap(combinations))).toEqual([1, 37, 1000, 1000])
})

test('voices are found by name and scene together', () => {
  const voices = [
    { voiceId: 1, voiceName: 'Luna', scene: 9, sceneName: '方言' },
    { voiceId: 2, voiceName: '晓晴', scene: 6, sceneName: '短视频配音' },
  ]
  const found = (query: string) => matchingVoices(voices, query).map(({ voiceId }) => voiceId)
  expect([found(' LUNA 方'), found('配音'), found('')]).toEqual([[1], [2], [1, 2]])
})
