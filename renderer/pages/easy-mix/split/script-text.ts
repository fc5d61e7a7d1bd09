// Texts where they are cut: offsets count UTF-16 units.
import { clamp } from '../../../../common/numbers'
import type { TaskShot } from '../../../../common/records/remix'

export const SPLIT_PUNCTUATION = '，。！？；：、…,.!?;:'
const isMark = (character: string | undefined): boolean =>
  character !== undefined && character !== '' && SPLIT_PUNCTUATION.includes(character)

function trimEndMarks(text: string): string {
  let end = text.length
  while (isMark(text[end - 1])) end--
  return text.slice(0, end)
}

/** White space that the marks leave behind stays. */
export function trimSplitPunctuation(text: string): string {
  const trimmed = text.trim()
  let start = 0
  while (isMark(trimmed[start])) start++
  return trimEndMarks(trimmed.slice(start))
}

const withoutEnd = (text: string): string => trimEndMarks(text.trim())
export const sameScriptText = (a: string, b: string): boolean => withoutEnd(a) === withoutEnd(b)

/** The text that a shot is cut by: what was heard, else its first line. */
export function shotSplitText({ scriptText, rewriteTexts }: Partial<Pick<TaskShot, 'scriptText' | 'rewriteTexts'>>) {
  const script = scriptText?.trim() ?? ''
  return script ? trimEndMarks(script) : (rewriteTexts?.[0]?.trim() ?? '')
}

export const roundHalfUp = (value: number): number => Math.floor(value + 0.5)

const isLowHalf = (text: string, offset: number): boolean =>
  /[\uDC00-\uDFFF]/.test(text[offset] ?? '') && /[\uD800-\uDBFF]/.test(text[offset - 1] ?? '')

/** An offset inside a character that takes two units moves to its start; to its end when it opens the text. */
export function wholeCharacterOffset(text: string, offset: number): number {
  if (!isLowHalf(text, offset)) return offset
  return offset > 1 ? offset - 1 : offset + 1
}

/** The same place, in proportion, in another text. */
export function proportionalOffset(from: string, to: string, offset: number): number {
  if (from.length === to.length) return offset
  if (!from.length) return 0
  return clamp(roundHalfUp((offset * to.length) / from.length), 0, to.length)
}

export const cutText = (text: string, offset: number): [left: string, right: string] => [
  trimSplitPunctuation(text.slice(0, Math.max(0, offset))),
  trimSplitPunctuation(text.slice(Math.max(0, offset))),
]
