// Reads the words of a speech recognition result, whose services nest and name them differently.

export interface AsrWord {
  /** With its punctuation. */
  text: string
  beginMs: number
  endMs: number
}

type Fields = Record<string, unknown>

const BEGIN_KEYS = ['begin_time', 'start_time', 'startTime', 'beginTime']
const END_KEYS = ['end_time', 'endTime', 'end_time_ms']
const LIST_KEYS = ['sentences', 'transcripts', 'results', 'utterances']

function firstTime(fields: Fields, keys: readonly string[]): number {
  for (const key of keys) {
    const value = fields[key]
    const time = typeof value === 'string' ? Number.parseInt(value, 10) : value
    if (typeof time === 'number' && Number.isFinite(time)) return Math.round(time)
  }
  return 0
}

function readWord(fields: unknown): AsrWord | undefined {
  if (typeof fields !== 'object' || fields === null) return undefined
  const { text, punctuation } = fields as Fields
  const said = String(text ?? '')
  if (!said.trim()) return undefined
  const beginMs = firstTime(fields as Fields, BEGIN_KEYS)
  const endMs = Math.max(beginMs + 1, firstTime(fields as Fields, END_KEYS))
  return { text: `${said}${punctuation ?? ''}`, beginMs, endMs }
}

export function collectAsrWords(node: unknown, out: AsrWord[]): void {
  if (typeof node !== 'object' || node === null) return
  if (Array.isArray(node)) {
    for (const part of node) collectAsrWords(part, out)
    return
  }
  const fields = node as Fields
  if (Array.isArray(fields.words) && fields.words.length) {
    out.push(...fields.words.flatMap((word) => readWord(word) ?? []))
    return
  }
  const [sentences, transcripts, results, utterances] = LIST_KEYS.map((key) => fields[key])
  for (const list of [sentences, transcripts, results]) if (Array.isArray(list)) collectAsrWords(list, out)
  collectAsrWords(fields.result, out)
  if (Array.isArray(utterances)) collectAsrWords(utterances, out)
}

const allWords = new WeakMap<object, AsrWord[]>()

/** Every shot of a page asks for its words, so the whole result is read only once. */
function sortedWords(asrJson: unknown): AsrWord[] {
  if (typeof asrJson !== 'object' || asrJson === null) return []
  const known = allWords.get(asrJson)
  if (known) return known
  const words: AsrWord[] = []
  collectAsrWords(asrJson, words)
  words.sort((a, b) => a.beginMs - b.beginMs || a.endMs - b.endMs)
  allWords.set(asrJson, words)
  return words
}

/** The words that reach into the stretch, in the order they were spoken. */
export const asrWordsInRange = (asrJson: unknown, fromMs: number, toMs: number): AsrWord[] =>
  sortedWords(asrJson).filter(({ beginMs, endMs }) => endMs > fromMs && beginMs < toMs)
