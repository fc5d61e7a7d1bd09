// Proposes the words of a subtitle that keyword mode highlights.
import { splitSubtitleGraphemes } from '../../../common/text/keywords'

const MOST_WORDS = 2
const SUBTITLE_STOP_WORDS = new Set('的了是在我你他她它们这那就都也和与而但又很太还有个把被给让吗呢吧啊呀')
const HAS_MEANING = /[\u4e00-\u9fa5a-z\d]/i

const words = new Intl.Segmenter('zh', { granularity: 'word' })

/** Sorted grapheme indexes. */
export function pickKeywordIndexes(text: string): number[] {
  const graphemes = splitSubtitleGraphemes(text)
  // Maps string offsets to grapheme indexes, because the segmenter counts UTF-16 units: after one
  // emoji of two units, a word at offset 2 starts at grapheme 1.
  const indexAt = new Map<number, number>()
  let offset = 0
  for (const [index, grapheme] of graphemes.entries()) {
    indexAt.set(offset, index)
    offset += grapheme.length
  }
  // A word that begins inside a grapheme has no index and is skipped.
  const chosen = [...words.segment(text)]
    .filter(({ segment, index }) => segment.trim().length >= 2 && HAS_MEANING.test(segment) && indexAt.has(index))
    .slice(0, MOST_WORDS)
  // Without a longer word, up to two single characters that are not stop words are taken instead.
  if (chosen.length === 0) {
    const single = graphemes.flatMap((grapheme, index) =>
      HAS_MEANING.test(grapheme) && !SUBTITLE_STOP_WORDS.has(grapheme) ? index : [],
    )
    return single.slice(0, MOST_WORDS)
  }
  return chosen.flatMap(({ segment, index }) => {
    const first = indexAt.get(index) ?? 0
    return splitSubtitleGraphemes(segment).map((_, at) => first + at)
  })
}
