import { afterEach, beforeAll, expect, test } from 'vitest'
import { LOCALE_STORAGE_KEY, normalizeLocale, readStoredLocale, storeLocale } from './stored-locale'
import {
  getLocale,
  type I18nKey,
  interpolateMessage,
  loadEnglishMessages,
  lookupMessage,
  setCurrentLocale,
  translate,
} from './translate'

beforeAll(loadEnglishMessages)
afterEach(() => setCurrentLocale('zh-CN'))

test('English falls back to Chinese, then to the given text, then to the key', () => {
  const unknown = 'mixCloud.nowhere' as I18nKey
  expect(lookupMessage('en-US', 'common.save')).toBe('Save')
  expect(lookupMessage('en-US', 'mixCloud.view.grid')).toBe('网格')
  expect(lookupMessage('en-US', 'common.save', 'x')).toBe('Save')
  expect(lookupMessage('en-US', unknown, '')).toBe('')
  expect(lookupMessage('zh-CN', unknown)).toBe(unknown)
})

test('placeholders without a value stay', () => {
  expect(interpolateMessage('已选 {count}')).toBe('已选 {count}')
  expect(interpolateMessage('已选 {count}', {})).toBe('已选 {count}')
  expect(interpolateMessage('{a}/{b} {toString}', { a: 0, b: '{a}' })).toBe('0/{a} {toString}')
})

test('translate follows the current language', () => {
  expect(translate('common.closePage', { name: '混剪预览' })).toBe('关闭「混剪预览」')
  setCurrentLocale('en-US')
  expect(getLocale()).toBe('en-US')
  expect(translate('common.closePage', { name: '混剪预览' })).toBe('Close 混剪预览')
})

test('English tells one from several', () => {
  setCurrentLocale('en-US')
  expect([1, 2].map((count) => translate('mixCloud.toast.filesDeleted', { count }))).toEqual([
    'Deleted 1 file',
    'Deleted 2 files',
  ])
  expect(translate('easyMix.toast.missingScript', { count: 1 })).toMatch(/^1 shot has no text/)
})

test.each([
  [' en-US ', 'en-US'],
  ['zh-CN', 'zh-CN'],
  ['en-us', null],
  ['ja-JP', null],
  [null, null],
  [7, null],
])('%j names the locale %j', (value, locale) => {
  expect(normalizeLocale(value)).toBe(locale)
})

test('the stored choice survives, and a storage that fails means Chinese', () => {
  const stored = new Map<string, string>()
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  }
  expect(readStoredLocale(storage)).toBe('zh-CN')
  storeLocale('en-US', storage)
  expect(stored.get(LOCALE_STORAGE_KEY)).toBe('en-US')
  expect(readStoredLocale(storage)).toBe('en-US')

  const broken = () => {
    throw new Error('storage is disabled')
  }
  expect(readStoredLocale({ getItem: broken })).toBe('zh-CN')
  expect(() => storeLocale('en-US', { setItem: broken })).not.toThrow()
})
