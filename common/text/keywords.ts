// Highlighted characters of a subtitle. Stored indexes count graphemes of the whole text, line breaks included.

export interface SubtitleRun {
  text: string
  keyword: boolean
}

const segmenter = new Intl.Segmenter('zh', { granularity: 'grapheme' })

export const splitSubtitleGraphemes = (text: string | undefined): string[] =>
  text ? Array.from(segmenter.segment(text), ({ segment }) => segment) : []
export { splitSubtitleGraphemes as splitGraphemes }

/** "\r\n" is a single grapheme. */
const isLineBreak = (grapheme: string): boolean => /^[\r\n]+$/.test(grapheme)
const isBlank = (grapheme: string): boolean => grapheme.trim() === ''

export function mergeRuns(runs: readonly SubtitleRun[]): SubtitleRun[] {
  const merged: SubtitleRun[] = []
  for (const { text, keyword } of runs) {
    const last = merged.at(-1)
    if (last?.keyword === keyword) last.text += text
    else if (text) merged.push({ text, keyword })
  }
  return merged
}

/** One run for each grapheme. */
export function markGraphemes(text: string, keywords: readonly number[]): SubtitleRun[] {
  const marked = new Set(keywords)
  return splitSubtitleGraphemes(text).map((grapheme, index) => ({ text: grapheme, keyword: marked.has(index) }))
}

export const splitSubtitleKeywordRuns = (text: string, keywords: readonly number[]): SubtitleRun[] =>
  mergeRuns(markGraphemes(text, keywords))

const withoutLineBreaks = (graphemes: SubtitleRun[]) => graphemes.filter(({ text }) => !isLineBreak(text))

/** Keyword positions counted without line breaks. */
export const remapSubtitleKeywordIndexes = (text: string, keywords: readonly number[]): Set<number> =>
  new Set(withoutLineBreaks(markGraphemes(text, keywords)).flatMap(({ keyword }, index) => (keyword ? [index] : [])))

/**
 * Lays runs along wrapped lines: one list for each line, none at all when the text ends before the last line.
 * Measured lines have lost the white space at their breaks, so blanks that a line lacks are passed over.
 */
export function sliceSubtitleRunsByLines(runs: readonly SubtitleRun[], lines: readonly string[]): SubtitleRun[][] {
  const graphemes = runs.flatMap(({ text, keyword }) =>
    splitSubtitleGraphemes(text).map((grapheme) => ({ text: grapheme, keyword })),
  )
  let next = 0
  const sliced = lines.map((line) => {
    const pieces: SubtitleRun[] = []
    for (const wanted of splitSubtitleGraphemes(line)) {
      let piece = graphemes[next++]
      while (piece && piece.text !== wanted && isBlank(piece.text)) piece = graphemes[next++]
      if (!piece) break
      pieces.push(piece)
    }
    return mergeRuns(pieces)
  })
  const endsEarly = lines.length > 1 && lines.at(-1) !== '' && !sliced.at(-1)?.length
  return endsEarly ? [] : sliced
}

export const sliceSubtitleKeywordLines = (
  text: string,
  keywords: readonly number[],
  lines: readonly string[],
): SubtitleRun[][] => sliceSubtitleRunsByLines(withoutLineBreaks(markGraphemes(text, keywords)), lines)

/** Keyword indexes of each wrapped line, counted from the line's own start. */
export function keywordIndexesByLine(text: string, keywords: readonly number[], lines: readonly string[]): number[][] {
  const sliced = sliceSubtitleKeywordLines(text, keywords, lines)
  return lines.map((_, line) => {
    const graphemes = (sliced[line] ?? []).flatMap((run) => splitSubtitleGraphemes(run.text).map(() => run.keyword))
    return graphemes.flatMap((keyword, index) => (keyword ? [index] : []))
  })
}

/**
 * Keyword positions counted in code points without line breaks, as the measure of a text wrap counts them:
 * an emoji may be one grapheme and several code points.
 */
export function keywordCharacterIndexes(text: string, keywords: readonly number[]): Set<number> {
  const characters = withoutLineBreaks(markGraphemes(text, keywords)).flatMap((grapheme) =>
    Array.from(grapheme.text, () => grapheme.keyword),
  )
  return new Set(characters.flatMap((keyword, index) => (keyword ? [index] : [])))
}
