// A text as its characters, each with its keyword mark: whoever changes the text takes the marks along.
import type { MixClip, TextStyle } from '../../../common/records/mix-project'
import { markGraphemes, type SubtitleRun, splitSubtitleKeywordRuns } from '../../../common/text/keywords'

/** One run for each grapheme. */
export type MarkedText = readonly SubtitleRun[]

export const markedTextOf = (clip: MixClip): MarkedText => markGraphemes(clip.name, clip.textStyle?.keywords ?? [])

const keywordsOf = (text: MarkedText): number[] => text.flatMap(({ keyword }, index) => (keyword ? [index] : []))
const wordsOf = (text: MarkedText): string => text.map((grapheme) => grapheme.text).join('')

/** Changes the clip. */
export function setMarkedText(clip: MixClip, text: MarkedText): void {
  clip.name = wordsOf(text)
  const keywords = keywordsOf(text)
  if (keywords.length > 0 || clip.textStyle?.keywords) clip.textStyle = { ...clip.textStyle, keywords } as TextStyle
}

export function trimmedText(text: MarkedText): MarkedText {
  const isInk = (grapheme: SubtitleRun) => grapheme.text.trim() !== ''
  const start = text.findIndex(isInk)
  return start < 0 ? [] : text.slice(start, text.findLastIndex(isInk) + 1)
}

const equalStart = (a: MarkedText, b: MarkedText): number => {
  const different = a.findIndex((grapheme, index) => grapheme.text !== b[index]?.text)
  return different < 0 ? a.length : different
}

/** Words of the changed part that the user left as they were are still the marked ones. */
function findAgain(before: MarkedText, after: MarkedText): MarkedText {
  const marked = after.map((grapheme) => ({ ...grapheme }))
  const text = wordsOf(after)
  let from = 0
  for (const run of splitSubtitleKeywordRuns(wordsOf(before), keywordsOf(before))) {
    const at = run.keyword ? text.indexOf(run.text, from) : -1
    if (at < 0) continue
    from = at + run.text.length
    let position = 0
    for (const grapheme of marked) {
      grapheme.keyword ||= position >= at && position < from
      position += grapheme.text.length
    }
  }
  return marked
}

/** The text that the user wrote in place of the old one, with the marks of all that both have. */
export function retyped(before: MarkedText, name: string): MarkedText {
  const after = markGraphemes(name, [])
  const head = equalStart(before, after)
  const tail = Math.min(
    equalStart(before.slice(head).reverse(), after.slice(head).reverse()),
    before.length - head,
    after.length - head,
  )
  const middle = findAgain(before.slice(head, before.length - tail), after.slice(head, after.length - tail))
  return [...before.slice(0, head), ...middle, ...before.slice(before.length - tail)]
}
