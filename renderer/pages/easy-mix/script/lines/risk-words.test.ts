import { expect, test } from 'vitest'
import { findRiskWordHits } from './risk-words'

const context = { shotId: 's', shotIndex: 2, lineIndex: 1, idPrefix: 'p', platform: 'x' }
const spans = (text: string, ...words: string[]) =>
  findRiskWordHits(
    text,
    words.map((word) => ({ word, suggestion: '' })),
    context,
  ).map(({ word, start, end }) => [word, start, end])

test('the longest word wins and hits never overlap', () => {
  expect(spans('xabcx', 'ab', 'abc')).toEqual([['abc', 1, 4]])
  expect(spans('aaaa', 'aa')).toEqual([
    ['aa', 0, 2],
    ['aa', 2, 4],
  ])
  expect(spans('最好用的第一名', '第一', '最好')).toEqual([
    ['最好', 0, 2],
    ['第一', 4, 6],
  ])
  expect(spans('abc', '')).toEqual([])
  expect(spans('', 'a')).toEqual([])
})

test('a hit says where it stands', () => {
  const [hit] = findRiskWordHits('最好', [{ word: '最好', suggestion: '很好' }], context)
  expect(hit).toEqual({
    id: 'p-0-最好',
    shotId: 's',
    shotIndex: 2,
    lineIndex: 1,
    platform: 'x',
    word: '最好',
    suggestion: '很好',
    start: 0,
    end: 2,
    lineText: '最好',
  })
})
