import { createContext, type ReactNode, startTransition, use, useContext, useEffect, useMemo, useState } from 'react'
import { normalizeLocale, readStoredLocale, storeLocale } from './stored-locale'
import {
  DEFAULT_LOCALE,
  fillMessage,
  fromChinese,
  type I18nKey,
  type Locale,
  loadEnglishMessages,
  lookupMessage,
  type MessageArguments,
  setCurrentLocale,
} from './translate'

/** The second argument is either the text for a key that has none, or the values of the placeholders. */
export type Translate = <Key extends I18nKey>(
  key: Key,
  ...fallbackOrValues: MessageArguments<Key> | [fallback: string]
) => string

export interface LocaleContextValue {
  locale: Locale
  setLocale: (value: unknown) => void
  t: Translate
  /** For what the main process and the backend say, such as why something failed. */
  fromChinese: (text: string) => string
}

function translator(locale: Locale): Translate {
  return (key, ...[fallbackOrValues]) =>
    typeof fallbackOrValues === 'string'
      ? lookupMessage(locale, key, fallbackOrValues)
      : fillMessage(locale, key, fallbackOrValues)
}

export const LocaleContext = createContext<LocaleContextValue>({
  locale: DEFAULT_LOCALE,
  setLocale: () => {},
  t: translator(DEFAULT_LOCALE),
  fromChinese: (text) => text,
})

export function useI18n(): LocaleContextValue {
  return useContext(LocaleContext)
}

export function LocaleProvider({ children, initialLocale }: { children: ReactNode; initialLocale?: Locale }) {
  const [locale, setLocaleState] = useState(() => initialLocale ?? readStoredLocale())
  if (locale === 'en-US') use(loadEnglishMessages())
  // Now, not in an effect: what is drawn below may ask `translate`.
  setCurrentLocale(locale)

  useEffect(() => {
    document.documentElement.lang = locale
  }, [locale])

  const value = useMemo<LocaleContextValue>(
    () => ({
      locale,
      // A transition keeps the old language on screen while the texts of the new one load.
      setLocale: (next) => {
        const chosen = normalizeLocale(next) ?? DEFAULT_LOCALE
        storeLocale(chosen)
        startTransition(() => setLocaleState(chosen))
      },
      t: translator(locale),
      fromChinese: (text) => fromChinese(text, locale),
    }),
    [locale],
  )
  return <LocaleContext value={value}>{children}</LocaleContext>
}
