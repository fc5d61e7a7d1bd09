/*
 * Checks that highlights stay on their characters while a text is split into runs, cut along
 * wrapped lines or counted in code points. Most cases pass the resulting runs through `show`, so
 * one string states both the text and its highlight.
 */
import { expect, test } from 'vitest'
import {
  keywordCharacterIndexes,
  keywordIndexesByLine,
  remapSubtitleKeywordIndexes,
  sliceSubtitleKeywordLines,
  sliceSubtitleRunsByLines,
  splitSubtitleKeywordRuns,
} from './keywords'

/** Keywords in brackets. */
const show = (runs: { text: string; keyword: boolean }[]) =>
  runs.map(({ text, keyword }) => (keyword ? `[${text}]` : text)).join('')

test.each([
  ['买一送一', [2, 3], '买一[送一]'],
  ['好👍🏽的', [1], '好[👍🏽]的'],
  ['abc', [-1, 1, 2.5, 9], 'a[b]c'],
  ['', [0], ''],
])('runs of %j with %j', (text, keywords, runs) => {
  expect(show(splitSubtitleKeywordRuns(text, keywords))).toBe(runs)
})

// A break takes up an index of its own: in "ab\ncd", 3 is the c and 2 highlights nothing. "\r\n"
// also counts once, so 3 still finds the c. The two spaces of "今日  特价" keep indexes 2 and 3 though
// neither line has them.
test.each([
  ['ab\ncd', [3], ['ab', 'cd'], ['ab', '[c]d']],
  ['ab\ncd', [2, -1, 2.5], ['ab', 'cd'], ['ab', 'cd']],
  ['ab\r\ncd', [3], ['ab', 'cd'], ['ab', '[c]d']],
  ['今日特价 全场五折', [7, 8], ['今日特价', '全场五折'], ['今日特价', '全场[五折]']],
  ['今日  特价', [4, 5], ['今日', '特价'], ['今日', '[特价]']],
  ['a b \n c', [6], ['a b', ' c'], ['a b', ' [c]']],
  ['买👨‍👩‍👧送一', [2], ['买👨‍👩‍👧', '送一'], ['买👨‍👩‍👧', '[送]一']],
  ['特价\n', [0, 1], ['特价', ''], ['[特价]', '']],
  ['特价\n\n好', [0, 1], ['特价', '', '好'], ['[特价]', '', '好']],
])('%j with %j lies along its lines', (text, keywords, lines, expected) => {
  expect(sliceSubtitleKeywordLines(text, keywords, lines).map(show)).toEqual(expected)
})

test('a text that ends before its last line gives no lines', () => {
  const runs = [{ text: 'ab', keyword: true }]
  expect(sliceSubtitleRunsByLines(runs, ['ab', 'cd'])).toEqual([])
  expect(sliceSubtitleRunsByLines(runs, [])).toEqual([])
  // A single line is exempt from the early-end rule and comes back empty.
  expect(sliceSubtitleRunsByLines([], ['cd'])).toEqual([[]])
})

test('keyword indexes follow their characters into lines and measures', () => {
  const text = '👨‍👩‍👧送 一\n特价'
  expect([...remapSubtitleKeywordIndexes(text, [1, 5])]).toEqual([1, 4])
  expect(keywordIndexesByLine(text, [1, 5], ['👨‍👩‍👧送', '一', '特价'])).toEqual([[1], [], [0]])
  // The family emoji is five code points, 0 to 4, which puts 送 at 5 and 特 at 8.
  expect([...keywordCharacterIndexes(text, [1, 5])]).toEqual([5, 8])
})
