import { DEFAULT_LOCALE, type Locale, SUPPORTED_LOCALES } from './translate'

export const LOCALE_STORAGE_KEY = 'lumivast.locale'

export function normalizeLocale(value: unknown): Locale | null {
  if (typeof value !== 'string') return null
  return SUPPORTED_LOCALES.find((locale) => locale === value.trim()) ?? null
}

export function readStoredLocale(storage?: Pick<Storage, 'getItem'>): Locale {
  try {
    return normalizeLocale((storage ?? window.localStorage).getItem(LOCALE_STORAGE_KEY)) ?? DEFAULT_LOCALE
  } catch {
    return DEFAULT_LOCALE
  }
}

export function storeLocale(locale: Locale, storage?: Pick<Storage, 'setItem'>): void {
  try {
    ;(storage ?? window.localStorage).setItem(LOCALE_STORAGE_KEY, locale)
  } catch {
    // Without storage the choice holds until the page is closed.
  }
}
