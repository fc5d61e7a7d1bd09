/*
 * Checks in a real page where texts break, how wide their lines are, how long measures are kept,
 * and which box sizes in percent follow from them. Widths are compared with other measures from
 * the same page, so installed fonts matter little. The tests share the module's stores of boxes
 * and lines, so one that needs a fresh layout empties them first by sending the font event.
 */
import { describe, expect, test, vi } from 'vitest'
import { resolveTrustedSubtitleLines } from '../../../common/text/estimate'
import { defaultTextStyle } from '../document/clip-defaults'
import { randomProject } from '../testing/random-project'
import { generatePreviewVariants } from '../variants/generate'
import { breakTextLines, measureLineWidths, measureTextBox } from './measure'
import { textBoxSize } from './text-box'

const style = defaultTextStyle()
/**
 * The numbers are grapheme indexes into the whole text, in which a line break counts as one.
 */
const large = (...keywords: number[]) => ({ keywords, fontSize: 96, bold: true, italic: false, lineSpacing: 4 })
/**
 * Sends the event that empties the stores, without loading a font.
 */
const fontsChanged = () => document.fonts.dispatchEvent(new Event('loadingdone'))

describe('line breaks', () => {
  const texts = [
    '今天“好天气”我们一起去公园散步，看看“花儿”和小鸟吧！',
    'Summer sale 全场五折 up to 50% off, only today',
    '第一行\n\n  第三行后面还有很多很多字   \r\n最后',
    '👨‍👩‍👧‍👦全家👍🏽都喜欢👨‍👩‍👧‍👦的味道',
  ]
  const small = { ...style, fontSize: 20 }
  test.each(texts.flatMap((text) => [90, 180, 340].map((width) => [text, width] as const)))(
    '"%s" in %d pixels breaks where the page breaks it',
    (text, width) => {
      const lines = breakTextLines(text, small, width) ?? expect.fail('not broken')
      expect(resolveTrustedSubtitleLines(lines, true, text)).toEqual(lines)
      expect(lines.every((line) => line === line.trimEnd())).toBe(true)
      // With its breaks written out, the text looks the same, and each line fits.
      const written = lines.join('\n')
      expect(breakTextLines(written, small, width)).toEqual(lines)
      expect(measureTextBox(written, small, width)).toEqual(measureTextBox(text, small, width))
      const widest = Math.max(...measureLineWidths(text, small, width))
      // The inside of the box is its width less 12 px of padding on either side. One emoji
      // grapheme can't be broken, so it may be wider than that and sets the limit instead.
      expect(widest).toBeLessThanOrEqual(Math.max(width - 24, measureLineWidths('👨‍👩‍👧‍👦', small, 999)[0] ?? 0))
    },
  )

  test('small and large letters share lines', () => {
    const tiny = { ...style, fontSize: 12 }
    // Index 6 is the line break, so 7 is the last letter. Large letters have another top than
    // small ones on the same line, so a new line shows only by a step back to the left.
    expect(breakTextLines('小字大字小字\n大', tiny, 500, large(2, 3, 7))).toEqual(['小字大字小字', '大'])
    expect(breakTextLines('小大', tiny, 60, large(1))).toEqual(['小', '大'])
    // 110 px leave 86 inside: too few for a letter of 96 px beside others, enough for three of 12
    // px.
    expect(breakTextLines('大小小小大', tiny, 110, large(0, 4))).toEqual(['大', '小小小', '大'])
  })

  test('blank texts and boxes without width have none', () => {
    expect([breakTextLines(' \n', style, 300), breakTextLines('字', style, 0)]).toEqual([undefined, undefined])
  })
})

test('a line is as wide as its letters, keywords where they stand after the break', () => {
  const widthOf = (text: string, ...keywords: number[]) => measureLineWidths(text, style, 540, large(...keywords))[0]
  const text = '今日特价 全场五折'
  // The last letter has index 8 in the whole text but 0 on its own line, so its width must equal
  // that of the letter alone with keyword 0.
  expect(breakTextLines(text, style, 200, large(8))).toEqual(['今日特价', '全场五', '折'])
  expect(measureLineWidths(text, style, 200, large(8))).toEqual([
    widthOf('今日特价'),
    widthOf('全场五'),
    widthOf('折', 0),
  ])
  expect(widthOf('折', 0)).toBeGreaterThan(2 * (widthOf('折') ?? 0))
  const natural = measureTextBox('你好', style)?.width ?? 0
  // 24 is the padding of both sides, 3 the letter spacing behind the last letter.
  expect(measureLineWidths('你好', style, 300)).toEqual([natural - 24 - 3])
  expect(measureLineWidths('你好\n \n好', style, 300)[1]).toBe(0)
})

test('measures are kept until the page has new fonts or too many of them', async () => {
  const measure = () => measureTextBox('缓存', style)
  fontsChanged()
  const first = measure()
  expect(measure()).toBe(first)
  // With the first text these make 512 entries, which still fit. The next new text empties the
  // store before it is kept, so the first one is measured again: equal, but another object.
  for (let other = 0; other < 511; other++) measureTextBox(`${other}`, style)
  expect(measure()).toBe(first)
  measureTextBox('one too many', style)
  const second = measure()
  expect(second).toEqual(first)
  expect(second).not.toBe(first)
  fontsChanged()
  expect(measure()).not.toBe(second)

  const narrow = () => measureTextBox('iiii', { ...style, fontFamily: 'Bahnschrift' })?.width ?? 0
  const before = narrow()
  const font = new FontFace('Bahnschrift', 'local("DejaVu Sans Mono"), local("Courier New"), local("Menlo")')
  document.fonts.add(font)
  // Adding the face sends no event yet, so the kept box still answers.
  expect(narrow()).toBe(before)
  await font.load()
  await document.fonts.ready
  expect(narrow()).toBeGreaterThan(before + 10)
  // The page's font set outlives the test; the wide face would stay under this name for later
  // ones.
  document.fonts.delete(font)
})

test('the language of the window changes no film', () => {
  const page = document.documentElement
  const widthIn = (language: string) => {
    page.lang = language
    // The language is not part of a measure's key: without this, the second call would get the
    // first one's box and prove nothing.
    fontsChanged()
    // A font that is nowhere installed: the language chooses the one that stands in for it.
    return measureTextBox('Half price today 今天半价', { ...style, fontFamily: 'nowhere' })?.width
  }
  expect(widthIn('en-US')).toBe(widthIn('zh-CN'))
})

// Sizes are percent of the design frame. The last row expects 48 = 4 × 12, so a factor of 10
// counts as 4.
test.each([
  ['a short text has the smallest box', '好', {}, { width: 12, height: 8 }],
  ['a background widens it', '好', { background: true, backgroundWidth: 0.5 }, { width: 18, height: 8 }],
  ['a long text wraps in the widest box', '字'.repeat(40), {}, { width: 88 }],
  ['a box of its own width grows in height only', '字'.repeat(40), { boxAuto: false, boxWidth: 60 }, { width: 60 }],
  ['a factor has its limit', '好', { boxScaleX: 10, boxScaleY: 2 }, { width: 48, height: 16 }],
])('%s', (_, text, fields, expected) => {
  const size = textBoxSize(text, { ...style, ...fields })
  expect(size).toMatchObject(expected)
  if (text.length > 9) expect(size.height).toBeGreaterThan(12)
})

test('a batch of 500 films measures each of its texts once', () => {
  const project = randomProject(1, { slots: [100, 100], videoTracks: [8, 8], voiceGroups: [3, 3] })
  const texts = project.tracks.flatMap((track) => track.clips).filter(({ kind }) => kind === 'text')
  const measured = vi.spyOn(Element.prototype, 'getBoundingClientRect')
  const batch = generatePreviewVariants(project, { maxVariants: 500 })
  expect(batch).toHaveLength(500)
  // Variants repeat the same texts and find their boxes by key; measuring anew for each film would
  // take hundreds of calls per text. The spy still runs the real method.
  expect(measured.mock.calls.length).toBeLessThan(3 * texts.length)
  measured.mockRestore()
})
