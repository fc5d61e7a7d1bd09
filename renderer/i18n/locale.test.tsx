import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { LocaleProvider, useI18n } from './locale'
import { LOCALE_STORAGE_KEY } from './stored-locale'
import { translate } from './translate'

let root: Root | undefined

function Switcher() {
  const { locale, setLocale, t } = useI18n()
  return (
    <button type="button" onClick={() => setLocale(locale === 'zh-CN' ? 'en-US' : 'ja-JP')}>
      {t('common.save')}
    </button>
  )
}

function Recorder({ shown }: { shown: string[] }) {
  shown.push(useI18n().t('common.save'))
  return null
}

function show(page: React.ReactNode): HTMLElement {
  const container = document.createElement('div')
  document.body.append(container)
  root = createRoot(container)
  root.render(page)
  return container
}

afterEach(() => {
  root?.unmount()
  document.body.replaceChildren()
  localStorage.removeItem(LOCALE_STORAGE_KEY)
})

test('a page that starts in English never shows Chinese first', async () => {
  localStorage.setItem(LOCALE_STORAGE_KEY, 'en-US')
  const shown: string[] = []
  show(
    <LocaleProvider>
      <Recorder shown={shown} />
    </LocaleProvider>,
  )
  await expect.poll(() => shown.length).toBeGreaterThan(0)
  expect(new Set(shown)).toEqual(new Set(['Save']))
})

test('a choice applies at once, is stored, and an unknown language means Chinese', async () => {
  const page = show(
    <LocaleProvider>
      <Switcher />
    </LocaleProvider>,
  )
  await expect.poll(() => page.textContent).toBe('保存')

  page.querySelector('button')?.click()
  await expect.poll(() => page.textContent).toBe('Save')
  await expect.poll(() => document.documentElement.lang).toBe('en-US')
  expect(localStorage.getItem(LOCALE_STORAGE_KEY)).toBe('en-US')
  expect(translate('common.save')).toBe('Save')

  page.querySelector('button')?.click()
  await expect.poll(() => page.textContent).toBe('保存')
  await expect.poll(() => document.documentElement.lang).toBe('zh-CN')
  expect(localStorage.getItem(LOCALE_STORAGE_KEY)).toBe('zh-CN')
})

test('without a provider the texts are Chinese and stay so', async () => {
  const page = show(<Switcher />)
  await expect.poll(() => page.textContent).toBe('保存')
  page.querySelector('button')?.click()
  expect(localStorage.getItem(LOCALE_STORAGE_KEY)).toBeNull()
  expect(page.textContent).toBe('保存')
})
