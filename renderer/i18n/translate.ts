import { type I18nKey, ZH_MESSAGES } from './zh/messages'

export type { I18nKey }
export type Locale = 'zh-CN' | 'en-US'
export type MessageValues = Readonly<Record<string, string | number>>

type Placeholders<Text extends string> = Text extends `${string}{${infer Name}}${infer Rest}`
  ? Name | Placeholders<Rest>
  : never

/** What a text needs after its key: a value for each placeholder, nothing without one. Any values for a key known only at run time. */
export type MessageArguments<Key extends I18nKey> = I18nKey extends Key
  ? [values?: MessageValues]
  : [Placeholders<(typeof ZH_MESSAGES)[Key]>] extends [never]
    ? []
    : [values: Readonly<Record<Placeholders<(typeof ZH_MESSAGES)[Key]>, string | number>>]

export const SUPPORTED_LOCALES: readonly Locale[] = ['zh-CN', 'en-US']
export const DEFAULT_LOCALE: Locale = 'zh-CN'
export const LOCALE_LABELS: Readonly<Record<Locale, string>> = { 'zh-CN': '中文', 'en-US': 'English' }

let currentLocale: Locale = DEFAULT_LOCALE
let englishMessages: Partial<Record<I18nKey, string>> = {}
let sentTextInEnglish = (text: string) => text
let englishLoad: Promise<void> | undefined

/** Fetched once, the first time they are wanted. Never rejects: without its own texts English shows the Chinese ones. */
export function loadEnglishMessages(): Promise<void> {
  englishLoad ??= Promise.all([import('./en/messages'), import('./sent-texts')]).then(
    ([messages, sent]) => {
      englishMessages = messages.EN_MESSAGES
      sentTextInEnglish = sent.sentTextInEnglish
    },
    (error: unknown) => {
      console.error('The English texts could not be loaded', error)
    },
  )
  return englishLoad
}

export function lookupMessage(locale: Locale, key: I18nKey, fallback?: string): string {
  const english = locale === 'zh-CN' ? undefined : englishMessages[key]
  return english ?? ZH_MESSAGES[key] ?? fallback ?? key
}

export function interpolateMessage(text: string, values?: MessageValues): string {
  if (!values) return text
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  )
}

/** What the main process and the backend say comes in Chinese; this is it in the language of the window. */
export const fromChinese = (text: string, locale = currentLocale): string =>
  locale === 'zh-CN' ? text : sentTextInEnglish(text)

const VERBS_OF_ONE: Readonly<Record<string, string>> = { ' have': ' has', ' are': ' is' }

/** English texts write "{count} shot(s) have" for one and for several. */
const withNumbers = (text: string, values: MessageValues): string =>
  text.replace(/\{(\w+)\}([^{}()]*)\(s\)( have\b| are\b)?/g, (_, name: string, words: string, verb = '') =>
    Number(values[name]) === 1 ? `{${name}}${words}${VERBS_OF_ONE[verb] ?? verb}` : `{${name}}${words}s${verb}`,
  )

/** What messages call the words that a failure brought along; they come in Chinese. */
const FAILURE_WORDS = ['message', 'reason', 'error']

export function fillMessage(locale: Locale, key: I18nKey, values?: MessageValues): string {
  const told = { ...values }
  for (const name of FAILURE_WORDS) {
    const words = told[name]
    if (typeof words === 'string') told[name] = fromChinese(words, locale)
  }
  return interpolateMessage(withNumbers(lookupMessage(locale, key), told), told)
}

/** For texts made outside components, in the language shown at the moment of the call. Components take `useI18n`. */
export function translate<Key extends I18nKey>(key: Key, ...[values]: MessageArguments<Key>): string {
  return fillMessage(currentLocale, key, values)
}

export function getLocale(): Locale {
  return currentLocale
}

export function setCurrentLocale(locale: Locale): void {
  currentLocale = locale
}
