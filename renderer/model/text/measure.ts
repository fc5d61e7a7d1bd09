// Text boxes and line breaks as the page sees them. Films take over these line breaks.
import type { BoxSize } from '../../../common/text/box'
import { keywordIndexesByLine, splitSubtitleGraphemes } from '../../../common/text/keywords'
import { glyphAdvance, splitTextLines, TEXT_BOX_PADDING_X } from '../../../common/text/measures'
import type { KeywordLayoutOptions } from './keyword-highlight'
import { prepareMeasureElement } from './measure-element'
import { Measures } from './measures'
import { type AnyTextStyle, resolveMeasureStyle } from './text-css'

const boxes = new Measures<BoxSize>()
const brokenLines = new Measures<readonly string[]>()

const keyOf = (text: string, style: AnyTextStyle, widthPx?: number, keywords?: KeywordLayoutOptions): string =>
  JSON.stringify([text, widthPx, Object.values(resolveMeasureStyle(style)), keywords])

/** Size of the text's box in whole pixels, padding included; nothing outside a page. */
export function measureTextBox(
  text: string,
  style: AnyTextStyle,
  widthPx?: number,
  keywords?: KeywordLayoutOptions,
): BoxSize | undefined {
  const key = keyOf(text, style, widthPx, keywords)
  const known = boxes.get(key)
  if (known) return known
  const box = prepareMeasureElement(text, style, widthPx, keywords)?.getBoundingClientRect()
  return box && boxes.keep(key, { width: Math.ceil(box.width), height: Math.ceil(box.height) })
}

/** The natural box of a text that a box of the given width leaves on one line. */
function singleLineBox(
  text: string,
  style: AnyTextStyle,
  widthPx: number,
  keywords?: KeywordLayoutOptions,
): BoxSize | undefined {
  if (text.includes('\n')) return undefined
  const natural = measureTextBox(text, style, undefined, keywords)
  const boxed = natural && measureTextBox(text, style, widthPx, keywords)
  return boxed && Math.abs(boxed.height - natural.height) <= 1 ? natural : undefined
}

/** Where each grapheme of the element lies, one after the other. */
function* placedGraphemes(element: HTMLElement): Generator<{ grapheme: string; place: DOMRect }> {
  const range = document.createRange()
  const nodes = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  for (let node = nodes.nextNode(); node; node = nodes.nextNode()) {
    let offset = 0
    for (const grapheme of splitSubtitleGraphemes(node.nodeValue ?? '')) {
      range.setStart(node, offset)
      offset += grapheme.length
      range.setEnd(node, offset)
      yield { grapheme, place: range.getBoundingClientRect() }
    }
  }
}

/** Letters of another size stand higher or lower on the same line: there only the way back to the left tells a new one. */
function beginsLine(place: DOMRect, before: DOMRect): boolean {
  if (Math.abs(place.height - before.height) < 1) return place.top - before.top > before.height / 2
  return place.left < before.right - 0.5
}

function readLines(element: HTMLElement): string[] {
  const lines = ['']
  let before: DOMRect | undefined
  for (const { grapheme, place } of placedGraphemes(element)) {
    const isBreak = grapheme.includes('\n')
    if (isBreak || (before && beginsLine(place, before))) lines.push('')
    if (!isBreak) lines.push(lines.pop() + grapheme)
    before = isBreak ? undefined : place
  }
  return lines.map((line) => line.trimEnd())
}

/** The lines of a text in a box of the given width; nothing for blank texts, and outside a page. */
export function breakTextLines(
  text: string,
  style: AnyTextStyle,
  widthPx: number,
  keywords?: KeywordLayoutOptions,
): string[] | undefined {
  if (!text.trim() || !(widthPx > 0 && widthPx < Infinity)) return undefined
  if (singleLineBox(text, style, widthPx, keywords)) return [text.trimEnd()]
  const key = keyOf(text, style, widthPx, keywords)
  const known = brokenLines.get(key)
  if (known) return [...known]
  const element = prepareMeasureElement(text, style, widthPx, keywords)
  return element && [...brokenLines.keep(key, readLines(element))]
}

/** Width of each line without padding and the spacing behind its last letter. */
export function measureLineWidths(
  text: string,
  style: AnyTextStyle,
  widthPx: number,
  keywords?: KeywordLayoutOptions,
): number[] {
  const { fontSize, letterSpacing } = resolveMeasureStyle(style)
  const trailing = Math.max(0, letterSpacing)
  const innerWidth = (box: BoxSize) => Math.max(0, box.width - 2 * TEXT_BOX_PADDING_X - trailing)

  const singleLine = singleLineBox(text, style, widthPx, keywords)
  if (singleLine) return [innerWidth(singleLine)]

  const lines = breakTextLines(text, style, widthPx, keywords) ?? splitTextLines(text)
  const marked = keywords ? keywordIndexesByLine(text, keywords.keywords, lines) : []
  return lines.map((line, index) => {
    if (!line.trim()) return 0
    const indexes = marked[index]
    const box = measureTextBox(
      line,
      style,
      undefined,
      keywords && indexes?.length ? { ...keywords, keywords: indexes } : undefined,
    )
    if (box) return innerWidth(box)
    const advances = Array.from(line, (character) => glyphAdvance(character, fontSize, letterSpacing))
    return Math.max(0, advances.reduce((sum, advance) => sum + advance, 0) - trailing)
  })
}
