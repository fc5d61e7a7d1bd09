/*
 * Checks what stands in for measures where there is no document, and how keyword styles are filled
 * up and limited.
 */
import { expect, test } from 'vitest'
import { defaultTextStyle } from '../document/clip-defaults'
import { resolveKeywordStyle } from './keyword-paint'
import { breakTextLines, measureLineWidths, measureTextBox } from './measure'
import { textBoxSize } from './text-box'

test('without a page, texts are estimated', () => {
  const style = defaultTextStyle()
  expect([measureTextBox('你好', style), breakTextLines('你好', style, 300)]).toEqual([undefined, undefined])
  // Each letter is estimated at 32 px plus 3 of spacing; 28 px are added for the whole box.
  expect(textBoxSize('你好世界', style).width).toBeCloseTo(((4 * 35 + 28) / 540) * 100)
  expect(measureLineWidths('你好\r\n\n世', style, 300)).toEqual([67, 0, 32])
})

test('a keyword style resolves to what is drawn', () => {
  expect(resolveKeywordStyle()).toEqual({
    ...{ color: '#ffd400', bold: false, italic: false, underline: false },
    ...{ strokeWidthPx: 0.6, strokeColor: '#000000', fontSize: 32, shadow: null },
  })
  expect(resolveKeywordStyle({ fontSize: 500, stroke: false, color: '', shadow: true })).toMatchObject({
    ...{ color: '#ffd400', strokeWidthPx: 0, fontSize: 400, shadow: { blurRadius: expect.closeTo(6.6) } },
  })
})
