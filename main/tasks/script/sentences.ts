import type { SpeechSegment } from '../../../common/records/remix'

export interface SpokenPiece {
  text: string
  startMs: number
  endMs: number
}

const splitSentences = (text: string): string[] =>
  (text.match(/[^。！？!?；;\n]+[。！？!?；;]*/g) ?? []).map((sentence) => sentence.trim()).filter(Boolean)

/** Sentences share a piece's time by their lengths; the recognition itself tells no times. */
export function toSentences(pieces: SpokenPiece[]): SpeechSegment[] {
  const timed = pieces.flatMap(({ text, startMs, endMs }) => {
    const sentences = splitSentences(text)
    const length = sentences.join('').length
    let spoken = 0
    const timeAt = () => Math.round(startMs + ((endMs - startMs) * spoken) / length)
    return sentences.map((sentence) => {
      const from = timeAt()
      spoken += sentence.length
      return { startMs: from, endMs: timeAt(), text: sentence }
    })
  })
  return timed.map((sentence, index) => ({ index, ...sentence }))
}

/** Joins sentences to script shots. `lasts` holds the last sentence of each shot; anything but a full cut gives none. */
export function groupSentences(sentences: SpeechSegment[], lasts: unknown): SpeechSegment[] {
  if (!Array.isArray(lasts) || lasts.at(-1) !== sentences.length - 1) return []
  const rising = lasts.every((last, shot) => Number.isInteger(last) && last > (shot ? lasts[shot - 1] : -1))
  if (!rising) return []
  return lasts.map((last: number, index) => {
    const group = sentences.slice(index ? lasts[index - 1] + 1 : 0, last + 1)
    const [first, end] = [group[0], group.at(-1)]
    return {
      index,
      startMs: first?.startMs ?? 0,
      endMs: end?.endMs ?? 0,
      text: group.map(({ text }) => text).join(''),
    }
  })
}
