import { expect, test } from 'vitest'
import { hexToRgb, hsvToHex, rgbToHex, rgbToHsv } from './color-values'

test('colour texts are read as they may be written', () => {
  expect(hexToRgb('#ccc')).toEqual([204, 204, 204])
  expect(hexToRgb('#ff7a45')).toEqual([255, 122, 69])
  expect(hexToRgb('')).toEqual([0, 0, 0])
  expect(hexToRgb('red')).toEqual([0, 0, 0])
})

test('a colour comes back from hue, saturation and value as it went in', () => {
  expect(rgbToHsv(255, 0, 0)).toEqual([0, 100, 100])
  expect(rgbToHsv(0, 0, 0)).toEqual([0, 0, 0])
  expect(rgbToHsv(255, 0, 128)[0]).toBeCloseTo(329.88, 1)
  expect(hsvToHex(360, 100, 100)).toBe('#ff0000')
  for (let step = 0; step < 4096; step++) {
    const color = rgbToHex((step & 15) * 17, ((step >> 4) & 15) * 17, (step >> 8) * 17)
    expect(hsvToHex(...rgbToHsv(...hexToRgb(color)))).toBe(color)
  }
})
