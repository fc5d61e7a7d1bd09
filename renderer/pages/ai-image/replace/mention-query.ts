export interface Mention {
  /** As texts name the picture: "图1", "图2" ... */
  number: number
  /** May be empty. */
  name: string
  previewUrl: string
}

const MENTION = /图(\d+)/g

export const findMentions = (text: string, mentions: readonly Mention[], activeNumber: number) =>
  [...text.matchAll(MENTION)]
    .filter(([, digits]) => mentions.some(({ number }) => String(number) === digits))
    .map(({ index, 0: chip, 1: digits }) => ({
      start: index,
      end: index + chip.length,
      isActive: Number(digits) === activeNumber,
    }))

export interface MentionQuery {
  /** Offset of the "@". */
  at: number
  /** What was typed of the number. */
  digits: string
}

/** The mention that is being typed before the caret, if any. */
export function findMentionQuery(textBeforeCaret: string): MentionQuery | undefined {
  const [typed, digits = ''] = /@图?(\d{0,2})$/.exec(textBeforeCaret) ?? []
  return typed === undefined ? undefined : { at: textBeforeCaret.length - typed.length, digits }
}
