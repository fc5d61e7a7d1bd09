import { expect, test } from 'vitest'
import {
  estimateSubtitleBoxHeightPercent,
  estimateSubtitleBoxWidthPercent,
  estimateTextBoxHeightPercent,
  estimateTextBoxSize,
  estimateWrappedBoxHeightPercent,
  layoutEasyMixSubtitle,
  resolveTrustedSubtitleLines,
  wrapSubtitleText,
  wrapSubtitleTextForExport,
} from './estimate'
import {
  ASCII_GLYPH_RATIO,
  glyphAdvance,
  longestSubtitleLineWidth,
  renderedStrokeWidthPx,
  sliderToStrokeWidth,
  strokeWidthToSlider,
  subtitleContentWidth,
} from './measures'

test.each([
  ['A', 3, 33.08],
  ['中', -2, 40],
  ['😀', 0, 60],
  ['\u{1FA80}', 0, 60],
  ['é', 0, 40],
  ['W', 0, 43.04],
  ['~', 0, 30.44],
  ['\n', 0, 40],
])('%j advances at 40 px with spacing %d', (character, spacing, advance) => {
  expect(ASCII_GLYPH_RATIO).toHaveLength(95)
  expect(glyphAdvance(character, 40, spacing)).toBeCloseTo(advance)
})

test.each([
  ['你好世界', 1080, 18.15],
  ['Hello', 540, 23.68],
  ['一', 540, 12],
  ['很长的一行'.repeat(20), 540, 88],
])('box of %j in a frame of %d', (text, frame, percent) => {
  expect(estimateSubtitleBoxWidthPercent(text, 32, frame, 3)).toBeCloseTo(percent, 2)
})

test('a box leaves room for its padding', () => {
  expect(subtitleContentWidth(1080, 88)).toBeCloseTo(902.4)
  expect(subtitleContentWidth(1080, 0)).toBeCloseTo(-37.2)
})

test.each([
  ['一二三四五六', 40, 40, '一二三四\n五六'],
  ['abc\r\ndef', 40, 80, 'abc\ndef'],
  ['一\n\n二\r三', 40, 40, '一\n\n二\n三'],
  ['W', 200, 20, 'W'],
  // Closing punctuation takes the character before it along, whatever stands between them.
  ['一二三四，五六', 40, 40, '一二三\n四，五六'],
  ['一二三四？！五', 40, 40, '一二三\n四？！五'],
  ['一二三四 ；五', 40, 40, '一二三\n四 ；五'],
  ['！！！！！！', 40, 40, '！！！！\n！！'],
  // Words stay whole where a line has room for them.
  ["Made from clay, don't ask", 40, 40, "Made\nfrom\nclay,\ndon't ask"],
  ['约3.5万人，50%', 40, 40, '约3.5万\n人，50%'],
  ['一二三Incomprehensible', 40, 40, '一二三Inc\nomprehe\nnsible'],
])('%j wraps at %d px in %d percent', (text, size, percent, lines) => {
  expect(wrapSubtitleText(text, size, percent, 540, 0)).toBe(lines)
  expect(wrapSubtitleTextForExport(text, size, percent, 540, 0)).toBe(lines)
})

test('a measure of larger keywords counts characters without line breaks', () => {
  const glyphWidth = (_: string, index: number) => (index === 2 ? 80 : 40)
  expect(longestSubtitleLineWidth('一二\n三四', 40, 0, glyphWidth)).toBe(120)
  expect(wrapSubtitleTextForExport('一二\n三四五', 40, 40, 540, 0, { glyphWidth })).toBe('一二\n三四五')
  expect(wrapSubtitleTextForExport('一二\n三四五六', 40, 40, 540, 0, { glyphWidth })).toBe('一二\n三四五\n六')
})

test('easy-mix subtitles wrap at 80 percent and else fit their box', () => {
  const long = layoutEasyMixSubtitle({ text: '今天天气很好我们去公园散步吧', fontSize: 40, letterSpacing: 2 })
  expect(long).toMatchObject({ text: '今天天气很好我们去\n公园散步吧', boxWidthPercent: 80, fontSize: 40 })
  expect(long.boxHeightPercent).toBeCloseTo(12.083, 3)
  const short = layoutEasyMixSubtitle({ text: '你好', fontSize: 40, letterSpacing: 2, strokeWidthPx: 0.78 })
  expect(short.text).toBe('你好')
  expect(short.boxWidthPercent).toBeCloseTo(21.03, 2)
  expect(layoutEasyMixSubtitle({ text: '你好', fontSize: 8, letterSpacing: 2 }).fontSize).toBe(12)
})

test('heights have a floor, and a ceiling where the text is already wrapped', () => {
  const tenLines = Array(10).fill('一').join('\n')
  expect(estimateWrappedBoxHeightPercent(tenLines, 40, 4, 960)).toBe(42)
  expect(estimateSubtitleBoxHeightPercent(tenLines, 40, 80, 4, 0)).toBeCloseTo(55.417, 3)
  expect(estimateTextBoxSize('一', 32, 4, 3)).toEqual({ width: 12, height: 8 })
  expect(estimateTextBoxHeightPercent('一二三四五六\n', 40, 40, 0, 0)).toBeCloseTo(((3 * 48 + 12) / 960) * 100)
})

test.each([
  [['你好', '世界'], true, '你好 世界', true],
  [['S', 'A', 'L', 'E', '!'], true, 'SALE!', true],
  [['你好'], true, '你好世界', false],
  [['你好'], false, '你好', false],
  [['你好'], true, undefined, true],
  [[], true, '', false],
])('lines %j with a measured box %s are trusted for %j: %s', (lines, measured, text, trusted) => {
  expect(resolveTrustedSubtitleLines(lines, measured, text)).toEqual(trusted ? lines : undefined)
})

test('stroke widths', () => {
  expect([undefined, 2, 9, -1].map(renderedStrokeWidthPx)).toEqual([0.78, 3.12, expect.closeTo(7.8), 0])
  expect([sliderToStrokeWidth(37), sliderToStrokeWidth(300), strokeWidthToSlider(9)]).toEqual([1.85, 5, 100])
})
