// When each place of a shot's script is spoken in the source video, by the recognised words.
import { clamp } from '../../../../common/numbers'
import type { TaskShot } from '../../../../common/records/remix'
import { type AsrWord, asrWordsInRange } from './asr-words'
import { roundHalfUp, shotSplitText } from './script-text'

export interface ScriptCharTime {
  beginMs: number
  endMs: number
}

export interface ShotSpan {
  asrJson: unknown
  shotStartMs: number
  shotEndMs: number
}

export const joinedText = (words: readonly AsrWord[]): string => words.map(({ text }) => text).join('')

/** The offset behind each word in the joined text. */
export function wordEndOffsets(words: readonly AsrWord[]): number[] {
  let end = 0
  return words.map(({ text }) => {
    end += text.length
    return end
  })
}

export const wordsOfSpan = ({ asrJson, shotStartMs, shotEndMs }: ShotSpan): AsrWord[] =>
  asrWordsInRange(asrJson, shotStartMs, shotEndMs)

type Texts = Partial<Pick<TaskShot, 'scriptText' | 'rewriteTexts'>>

/** A cut needs a text and a word for each half. */
export const hasSplitAsrWords = (shot: Texts, asrJson: unknown, fromMs: number, toMs: number): boolean =>
  shotSplitText(shot).trim() !== '' && asrWordsInRange(asrJson, fromMs, toMs).length >= 2

function linearTime(offset: number, length: number, { shotStartMs, shotEndMs }: ShotSpan): number {
  return length ? shotStartMs + roundHalfUp(((shotEndMs - shotStartMs) * offset) / length) : shotStartMs
}

/** Script and speech may differ: behind what they have in common the rest is matched in proportion. */
function speechOffset(script: string, speech: string, offset: number): number {
  if (script === speech) return offset
  let common = 0
  while (common < script.length && script[common] === speech[common]) common++
  if (offset <= common) return offset
  if (common === script.length || common === speech.length) return Math.min(offset, speech.length)
  const share = (offset - common) / (script.length - common)
  return Math.min(speech.length, common + roundHalfUp(share * (speech.length - common)))
}

/** A pause between two words belongs to what follows. */
export function scriptOffsetToTimeMs(script: string, offset: number, span: ShotSpan): number {
  const place = clamp(offset, 0, script.length)
  const words = wordsOfSpan(span)
  const [first] = words
  const last = words.at(-1)
  if (!first || !last) return linearTime(place, script.length, span)
  const spoken = speechOffset(script, joinedText(words), place)
  if (spoken === 0) return first.beginMs
  const word = words[wordEndOffsets(words).findIndex((end) => end >= spoken)]
  return (word ?? last).endMs
}

export function buildScriptCharTimes(
  scriptText: string,
  asrJson: unknown,
  shotStartMs: number,
  shotEndMs: number,
): ScriptCharTime[] {
  const span = { asrJson, shotStartMs, shotEndMs }
  const words = wordsOfSpan(span)
  if (words.length && joinedText(words) === scriptText)
    return words.flatMap(({ text, beginMs, endMs }) => Array.from({ length: text.length }, () => ({ beginMs, endMs })))
  const { length } = scriptText
  return Array.from({ length }, (_, index) => ({
    beginMs: linearTime(index, length, span),
    endMs: linearTime(index + 1, length, span),
  }))
}
