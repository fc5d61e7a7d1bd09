import { expect, test } from 'vitest'
import { setMultiDragImage } from './drag-image'

test('a drag of several items shows a cover and their number', () => {
  const image = { count: 2.7, cover: 'data:image/gif;base64,R0lGODlhAQABAAAAACw=', unitLabel: '个视频' }
  const shown: [Element, number, number][] = []
  const data = { setDragImage: (...args: [Element, number, number]) => shown.push(args) }
  expect(setMultiDragImage(data, { ...image, count: 1 })).toBe(false)
  expect(setMultiDragImage(null, image)).toBe(false)
  expect(setMultiDragImage(data, image)).toBe(true)
  expect(setMultiDragImage(data, { ...image, count: 3 })).toBe(true)
  const [[element, x, y] = []] = shown
  expect(shown.map(([each]) => each)).toEqual([element, element])
  expect([element?.textContent, x, y]).toEqual(['3 个视频', 60, 40])
  expect(element?.getBoundingClientRect()).toMatchObject({ left: -1000, top: -1000, width: 120, height: 80 })
})
