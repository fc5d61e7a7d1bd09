import { expect, test } from 'vitest'
import type { Session } from '../browser/connection'
import { type Bounds, WindowFrame } from './window-frame'

/** Takes every new place and size as it is told. */
function openFrame(bounds: Bounds) {
  const browser = {
    async send(method: string, params: { bounds?: Partial<Bounds> }) {
      if (method === 'Browser.setWindowBounds') Object.assign(bounds, params.bounds)
      return { windowId: 1, bounds }
    },
  }
  return new WindowFrame(browser as unknown as Session, 'page', { width: 1280, height: 800 })
}

test.each([
  [2560, 1400, { width: 1600, height: 1050, left: -100, top: -90, windowState: 'normal' }],
  [1920, 1060, { width: 1600, height: 1020, left: 0, top: 70, windowState: 'normal' }],
  [1920, 1040, { width: 1600, height: 1000, left: 0, top: 70, windowState: 'normal' }],
  [1600, 870, { width: 1600, height: 830, left: 0, top: 70, windowState: 'maximized' }],
  [1366, 728, { width: 1366, height: 688, left: 0, top: 70, windowState: 'maximized' }],
])('on a screen of %i x %i the whole window can be seen', async (width, height, fitted) => {
  const bounds: Bounds = { left: -100, top: -90, width: 1600, height: 1050, windowState: 'normal' }
  await openFrame(bounds).fitInto({ left: 0, top: 30, width, height })
  expect(bounds).toEqual(fitted)
})

test('a window that fills a small screen is not pushed over its edge', async () => {
  const fitted: Bounds = { left: 0, top: 70, width: 1280, height: 720, windowState: 'normal' }
  const bounds = { ...fitted }
  await openFrame(bounds).keepMinimum({ width: 1280, height: 760 })
  expect(bounds).toEqual(fitted)
})
