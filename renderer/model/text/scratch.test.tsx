import { expect, test } from 'vitest'
import { mount } from '../../shell/testing/mount'
import { defaultTextStyle } from '../document/clip-defaults'
import { breakTextLines, measureLineWidths, measureTextBox } from './measure'
import { prepareMeasureElement } from './measure-element'
import { textBoxSize } from './text-box'

test('x', async () => {
  mount(<p>x</p>)
  document.documentElement.lang = 'zh-CN'
  const s = defaultTextStyle()
  const e = prepareMeasureElement('今天“好”天气', s)!
  const c = getComputedStyle(e) as any
  console.log(
    c.getPropertyValue('-webkit-locale'),
    c.webkitLocale,
    c.lineBreak,
    c.fontFamily,
    c.width,
    c.lineHeight,
    getComputedStyle(document.body).getPropertyValue('-webkit-locale'),
  )
  e.style.setProperty('-webkit-locale', 'inherit')
  console.log(e.style.cssText.slice(0, 300), (getComputedStyle(e) as any).webkitLocale)
  const text = '今天“好天气”我们一起去公园散步，看看“花儿”和小鸟吧！Hello world foo bar'
  for (const w of [100, 150, 200, 300, 475])
    console.log(w, JSON.stringify(breakTextLines(text, s, w)), JSON.stringify(measureLineWidths(text, s, w)))
  const kw = { keywords: [0, 1, 7, 8], fontSize: 100, bold: false, italic: false, lineSpacing: 4 }
  for (const w of [150, 300, 475])
    console.log(
      w,
      JSON.stringify(breakTextLines(text, { ...s, fontSize: 12 }, w, kw)),
      JSON.stringify(measureLineWidths(text, { ...s, fontSize: 12 }, w, kw)),
    )
  console.log(JSON.stringify([measureTextBox('你好', s), textBoxSize('你好', s), measureTextBox('', s)]))
  for (const t of [
    'ab\u2028cd',
    'ab\u2029cd',
    'a\rb',
    'a\r\nb',
    'a\n\nb',
    '👨‍👩‍👧‍👦好👨‍👩‍👧‍👦好👨‍👩‍👧‍👦',
    'ab   \n  cd  ',
  ])
    console.log(
      JSON.stringify([
        t,
        measureTextBox(t, s),
        breakTextLines(t, s, 475),
        breakTextLines(t, s, 90),
        measureLineWidths(t, s, 90),
      ]),
    )
  const t0 = performance.now()
  for (let i = 0; i < 300; i++) {
    const t = `今天天气很好我们去${i}`
    const b = textBoxSize(t, s)
    breakTextLines(t, s, b.width * 5.4)
    measureLineWidths(t, s, b.width * 5.4)
  }
  console.log('300 texts ms', performance.now() - t0)
  expect(1).toBe(1)
})
