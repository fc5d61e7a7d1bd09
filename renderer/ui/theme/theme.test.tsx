/*
 * Checks the theme and the font loading against a real document: applied variables are read back
 * from the root element, and fonts go through document.fonts. The loader remembers loads by family
 * for as long as the module lives, so the font tests use different families to keep out of each
 * other's way.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { installFakeBridge } from '../../testing/fake-bridge'
import { applyTheme } from './apply-theme'
import { findFont } from './font-catalog'
import { ensureBundledFont } from './load-fonts'
import { DEFAULT_THEME_TOKENS } from './theme-tokens'

// Applied variables stay on the root element between tests, so the whole style attribute goes. The
// platform attribute is not part of it and is removed by the test that sets it.
afterEach(() => {
  vi.restoreAllMocks()
  document.documentElement.removeAttribute('style')
})
const read = (name: string) => document.documentElement.style.getPropertyValue(name)

test('the whole palette follows one brand colour, whatever the record stores beside it', () => {
  // The white primaryHover contradicts the primary colour on purpose: it must not show up in the
  // result.
  const brand = { ...DEFAULT_THEME_TOKENS.brand, primary: '#804020', primaryHover: '#ffffff' }
  applyTheme({ ...DEFAULT_THEME_TOKENS, brand })
  const names = ['', '-hover', '-light', '-muted', '-soft', '-tint'].map((end) => `--brand-primary${end}`)
  // The hover shade is 128, 64 and 32 times 0.92, rounded to 118, 59 and 29: #763b1d.
  expect(names.map(read)).toEqual(['#804020', '#763b1d', '#f0e8e4', 'rgba(128, 64, 32, 0.14)', '#e8ddd7', '#f7f4f2'])
  expect(document.documentElement.dataset.platform).toBeUndefined()
})

test('room for the caption buttons is kept on Windows only', () => {
  // macOS has to come first: the width written for Windows stays on the root until the test ends,
  // so the other order would find it there.
  for (const [platform, width] of [
    ['darwin', ''],
    ['win32', '138px'],
  ] as const) {
    const bridge = installFakeBridge({ api: { platform } })
    applyTheme()
    expect([document.documentElement.dataset.platform, read('--win-titlebar-controls-width')]).toEqual([
      platform,
      width,
    ])
    bridge.remove()
  }
  delete document.documentElement.dataset.platform
})

test('the page tells of a font when it has arrived, so that texts are measured anew', async () => {
  const told = vi.fn()
  document.fonts.addEventListener('loadingdone', told, { once: true })
  // A family of its own, unknown to the loader and the page, makes this a real load of a real
  // file.
  const font = {
    ...findFont('HYYouRanTiJ'),
    family: 'Arriving',
    assetUrl: '/resources/fonts/WenYue-XinQingNianTi-NC-W8.ttf',
  }
  expect(await ensureBundledFont(font)).toBe(true)
  expect(told).toHaveBeenCalledOnce()
})

test('one load for each own font; a failed one is tried again', async () => {
  const font = findFont('HYYouRanTiJ')
  const load = vi.spyOn(FontFace.prototype, 'load')
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  load.mockRejectedValueOnce(new Error('404'))
  // The second call comes while the first load is running and gets the same promise, so one
  // rejection fails both.
  expect(await Promise.all([ensureBundledFont(font), ensureBundledFont(font)])).toEqual([false, false])
  expect(warn.mock.calls[0]?.[0]).toBe('[fonts] 随包字体加载失败：汉仪悠然体（./fonts/HYYouRanTiJ.ttf）')

  load.mockImplementation(async function (this: FontFace) {
    return this
  })
  expect(await ensureBundledFont(font)).toBe(true)
  expect(await ensureBundledFont(font)).toBe(true)
  // 'simsun' is an id, so the lookup falls back to a platform font, which counts as usable without
  // a load.
  expect(await ensureBundledFont(findFont('simsun'))).toBe(true)
  // One call failed and one succeeded; the repeated request after that was answered from the
  // remembered promise.
  expect(load).toHaveBeenCalledTimes(2)
  expect(findFont('simsun').family).toBe('Microsoft YaHei')
})
