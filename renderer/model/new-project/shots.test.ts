import { expect, test } from 'vitest'
import { normalizeShot, relabelShots, shotScriptText, splitAtCommas, splitDurationByText, toShotMs } from './shots'

test('a stored shot in its normal form', () => {
  const shot = { startMs: '1500', endMs: 2600.4, scriptText: null, rewriteTexts: [' hi '], mark: 7 } as never
  expect(normalizeShot(shot)).toMatchObject({
    startMs: 1500,
    endMs: 2600,
    suggestedDurationMs: 1100,
    scriptText: 'hi',
    rewriteTexts: [' hi '],
    shotName: '',
    mark: 7,
  })
  expect(normalizeShot({ scriptText: ' ', rewriteTexts: ['', ' '] })).toMatchObject({
    scriptText: '',
    rewriteTexts: [],
  })
  expect(normalizeShot({ scriptText: ' one ' }).rewriteTexts).toEqual(['one'])
  expect(['12abc', ' ', -3, 2.6, null].map(toShotMs)).toEqual([12, 0, 0, 3, 0])
})

test('what a shot says', () => {
  expect(shotScriptText({ scriptText: 'old', rewriteTexts: [' ', ' new '] })).toBe('new')
  expect(shotScriptText({ scriptText: ' old ' })).toBe('old')
  const shots = [normalizeShot({ sort: 2, rewriteTexts: ['', ' a '] }), normalizeShot({ sort: 3 })]
  expect(relabelShots(shots, (sort) => `分镜${sort}`)).toMatchObject([
    { shotName: '分镜2', scriptText: 'a', rewriteTexts: ['a'] },
    { shotName: '分镜3', scriptText: '', rewriteTexts: [] },
  ])
})

test('a text and its time are shared between its commas', () => {
  const parts = splitAtCommas('今天，我们,去 看看，')
  expect(parts).toEqual(['今天', '我们', '去 看看'])
  expect(splitDurationByText(144000, parts)).toEqual([36000, 36000, 72000])
  expect(splitDurationByText(2, ['a', 'b', 'c'])).toEqual([1, 1, 1])
  expect(splitDurationByText(100, ['a'])).toEqual([100])
  expect(splitAtCommas(' ， ')).toEqual(['，'])
})
