import { expect, test } from 'vitest'
import { parseSpriteIndex, spriteFrameAt, spriteSheetGeometry, spriteSheetUrls, variantSpriteFrame } from './sprites'

const frames = Array.from({ length: 12 }, (_, index) => ({ index, time: index, x: index * 180, y: 0, sheet: 0 }))

test('addresses of the sheets', () => {
  const url = 'https://m.example/x/a.webp?sign=1'
  expect(spriteSheetUrls(url, { images: ['a.webp', 'sheet/b.webp', 'https://o.example/c.webp'] })).toEqual([
    url,
    'https://m.example/sheet/b.webp',
    'https://o.example/c.webp',
  ])
  expect(spriteSheetUrls(url, { images: ['https://o.example/c.webp'] })).toEqual(['https://o.example/c.webp'])
  expect(spriteSheetUrls(url, parseSpriteIndex('{broken'))).toEqual([url])
  expect(spriteSheetUrls('not an address', { images: ['a', 'b'] })).toEqual(['not an address', 'b'])
  expect(spriteSheetUrls(undefined, { images: ['a'] })).toEqual([])
  expect(parseSpriteIndex('{"frames":[]}')).toBeUndefined()
})

test('the frame at a time, and one for each variant', () => {
  const index = { frames, duration: 12 }
  expect([-1, 0.9, 5, 99].map((seconds) => spriteFrameAt(seconds, index)?.x)).toEqual([0, 0, 900, 1980])
  const chosen = Array.from({ length: 40 }, (_, variantIndex) =>
    variantSpriteFrame(index, { slots: 4, fromSeconds: 6, variantIndex }),
  )
  expect(new Set(chosen.map((frame) => frame?.x))).toEqual(new Set([6, 7, 8, 9].map((frame) => frame * 180)))
  expect(variantSpriteFrame(index, { slots: 1, fromSeconds: 11, variantIndex: 3 })?.x).toBe(1980)
})

test('a cell fills its box or fits into it', () => {
  expect(spriteSheetGeometry({}, { x: 360, y: 320 }, 90, 90)).toEqual({
    sheetWidth: 450,
    sheetHeight: 800,
    offsetX: -180,
    offsetY: -195,
  })
  expect(spriteSheetGeometry({}, { x: 0, y: 0 }, 90, 80, 'contain')).toMatchObject({ sheetWidth: 225, offsetX: 22.5 })
})
