/*
 * Prints line breaks, widths, boxes and the place of each character to the console. It expects
 * nothing, so it fails only when something throws.
 */
import { test } from 'vitest'
import { defaultTextStyle } from '../document/clip-defaults'
import { breakTextLines, measureLineWidths, measureTextBox } from './measure'
import { prepareMeasureElement } from './measure-element'
test('x', () => {
  document.documentElement.lang = 'zh-CN'
  const s = { ...defaultTextStyle(), fontSize: 20 }
  for (const [t, w] of [['今天“好天气”我们一起去公园散步，看看“花儿”和小鸟吧！', 90], ['今天“好天气”我们一起去公园散步，看看“花儿”和小鸟吧！', 180], ['👨‍👩‍👧‍👦全家👍🏽都喜欢👨‍👩‍👧‍👦的味道', 90]] as const) {
    const lines = breakTextLines(t, s, w)!
    // The last two values lay out the text again with its breaks written in, to be compared with
    // the first ones.
    console.log(w, JSON.stringify(lines), measureLineWidths(t, s, w), measureTextBox(t, s, w), measureTextBox(lines.join('\n'), s, w), JSON.stringify(breakTextLines(lines.join('\n'), s, w)))
  }
  // This is the one shared element: the next measure refills it, so its node is read before
  // anything else is measured.
  const e = prepareMeasureElement('今天“好天气”我们一起去公园散步，看看“花儿”和小鸟吧！', s, 90)!
  const r = document.createRange()
  const node = e.firstChild!
  const out = []
  // Adding 100000 takes back the shield's shift to the left.
  for (let i = 0; i < node.nodeValue!.length; i++) { r.setStart(node, i); r.setEnd(node, i + 1); const b = r.getBoundingClientRect(); out.push([node.nodeValue![i], b.left + 100000, b.top, b.width, b.height].join(' ')) }
  console.log(out.join('\n'))
  const small = { ...defaultTextStyle(), fontSize: 12 }
  const large = (...keywords: number[]) => ({ keywords, fontSize: 96, bold: true, italic: false, lineSpacing: 4 })
  console.log(breakTextLines('小字大字小字\n大', small, 500, large(2, 3, 7)), breakTextLines('小大', small, 60, large(1)), breakTextLines('大小小', small, 130, large(0)), measureLineWidths('大小小', small, 130, large(0)))
})
