// Words that platforms object to, found in script lines. Offsets count UTF-16 units, as texts do.

export interface RiskLexiconEntry {
  word: string
  suggestion: string
}

export interface RiskWordContext {
  shotId: string
  shotIndex: number
  lineIndex: number
  idPrefix: string
  platform: string
}

export interface RiskWordHit extends RiskLexiconEntry, Omit<RiskWordContext, 'idPrefix'> {
  id: string
  start: number
  end: number
  lineText: string
}

/** A longer word goes before a shorter one inside it, and no two hits overlap. Sorted by their start. */
export function findRiskWordHits(
  lineText: string,
  lexicon: readonly RiskLexiconEntry[],
  { idPrefix, ...context }: RiskWordContext,
): RiskWordHit[] {
  const covered = new Uint8Array(lineText.length)
  const hits: RiskWordHit[] = []
  for (const { word, suggestion } of lexicon.toSorted((a, b) => b.word.length - a.word.length)) {
    if (!word) continue
    for (let start = lineText.indexOf(word); start >= 0; start = lineText.indexOf(word, start + 1)) {
      const end = start + word.length
      if (covered.subarray(start, end).includes(1)) continue
      covered.fill(1, start, end)
      hits.push({ ...context, id: `${idPrefix}-${start}-${word}`, word, suggestion, start, end, lineText })
    }
  }
  return hits.sort((a, b) => a.start - b.start)
}
