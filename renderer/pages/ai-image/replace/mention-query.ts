import { translate } from '../../../i18n/translate'

export interface Mention {
  /** Texts name the picture by it: "图1", "图2" ... */
  number: number
  /** May be empty. */
  name: string
  previewUrl: string
}

export const pictureName = (number: number | string): string => translate('aiImage.pictureName', { number })
const mention = () => new RegExp(pictureName('(\\d+)'), 'g')

// Prompts are kept as the service reads them: with the Chinese names.
export const toShownPrompt = (kept: string): string => kept.replace(/图(\d+)/g, (_, digits) => pictureName(digits))
export const toKeptPrompt = (shown: string): string => shown.replace(mention(), '图$1')

export const findMentions = (text: string, mentions: readonly Mention[], activeNumber: number) =>
  [...text.matchAll(mention())]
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
  const [typed, digits = ''] = /@(?:图|Image ?)?(\d{0,2})$/.exec(textBeforeCaret) ?? []
  return typed === undefined ? undefined : { at: textBeforeCaret.length - typed.length, digits }
}
