import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { mount, settled } from '../../testing/mount'
import { Modal } from '../../ui/kit/modal'
import { reapplyTitleBarOverlay, setTitleBarTheme } from './caption-overlay'
import { compositeColor, isVisibleColor, overlaySymbolColor } from './colors'
import { watchFullWindowOverlays } from './window-overlays'

const setTitleBarOverlay = vi.fn(async () => {})
let bridge: FakeBridge
beforeEach(() => {
  bridge = installFakeBridge({ api: { platform: 'win32', setTitleBarOverlay } })
})
afterEach(() => {
  bridge.remove()
  setTitleBarOverlay.mockClear()
})

test('the caption buttons are told their colours only when these change', () => {
  setTitleBarTheme('light')
  setTitleBarTheme('light')
  setTitleBarTheme('dark', 38)
  reapplyTitleBarOverlay()
  const dark = { color: '#303030', symbolColor: '#d1d5db', height: 38 }
  expect(setTitleBarOverlay.mock.calls.flat()).toEqual([
    { color: '#ffffff', symbolColor: '#1f2937', height: 37 },
    dark,
    dark,
  ])
})

test('they are dimmed together with the page', async () => {
  setTitleBarTheme('light')
  const page = mount(null)
  const stop = watchFullWindowOverlays()
  page.draw(<Modal open title="删除分镜" />)
  await settled()
  expect(setTitleBarOverlay).toHaveBeenLastCalledWith({ color: '#b3b3b3', symbolColor: '#1f2937', height: 37 })
  page.draw(null)
  await settled()
  expect(setTitleBarOverlay).toHaveBeenLastCalledWith({ color: '#ffffff', symbolColor: '#1f2937', height: 37 })
  stop()
  page.unmount()
})

test.each([
  ['#fff', 'rgba(0, 0, 0, 0.5)', '#808080'],
  ['#ffffff', 'rgb(255 0 0 / 1)', '#ff0000'],
  ['#FFFFFF', '#0000ff80', '#7f7fff'],
  ['#123456', 'papayawhip', '#123456'],
])('%s under %s is %s', (base, top, seen) => {
  expect(compositeColor(base, top)).toBe(seen)
})

test('symbols stand out, and only a colour that shows dims anything', () => {
  expect(['#eef1fb', '#303030', 'none'].map(overlaySymbolColor)).toEqual(['#1f2937', '#e6e7ea', '#1f2937'])
  expect(['rgba(0, 0, 0, 0)', '#00000001', '#fff'].map(isVisibleColor)).toEqual([false, true, true])
})
