import { expect, test } from 'vitest'
import type { StickerStyle, VideoTransform } from '../../../common/records/mix-project'
import { defaultTextStyle } from '../../model/document/clip-defaults'
import { type Box, frameOnVideo, type Grip, HANDLES, handlePoint, type Point, placeHandles } from './geometry'
import { editSticker, editText, editVideo } from './overlay-edits'

const frame: Box = { x: 270, y: 480, width: 540, height: 960, rotation: 0 }
const style: StickerStyle = { positionX: 50, positionY: 50, widthPercent: 20, rotation: 0, opacity: 1 }
const box: Box = { ...frame, width: 108, height: 108 }

function pullSticker(grip: Grip, by: Point, { rotation = 0, frame: lane = frame } = {}): Partial<StickerStyle> {
  const turned = { ...box, rotation }
  const from = grip === 'move' ? box : handlePoint(turned, grip)
  const changes: Partial<StickerStyle>[] = []
  const press = { grip, from, snaps: true }
  editSticker({ box: turned, frame: lane }, { ...style, rotation }, press, (patch) => changes.push(patch))({
    x: from.x + by.x,
    y: from.y + by.y,
  })
  return changes[0] ?? {}
}

test('a sticker follows the pointer within the film', () => {
  expect(pullSticker('move', { x: 54, y: -96 })).toEqual({ positionX: 60, positionY: 40 })
  expect(pullSticker('move', { x: 9999, y: 0 })).toEqual({ positionX: 100, positionY: 50 })
  // Half as large and turned on its side: the same way on the screen is another one in the group.
  const lane = frameOnVideo(frame, { scale: 50, x: 0, y: 0, opacity: 100, rotation: 90 })
  const moved = pullSticker('move', { x: 0, y: 27 }, { frame: lane })
  expect([moved.positionX, moved.positionY].map((percent) => Math.round(percent ?? 0))).toEqual([60, 50])
})

test('pulled at a corner, an upright sticker keeps the opposite one; a turned one its middle', () => {
  const grown = pullSticker('se', { x: 108, y: 108 })
  expect(grown).toMatchObject({ widthPercent: 40, positionX: 60 })
  expect(grown.positionY).toBeCloseTo(55.625)
  expect(pullSticker('se', { x: 0, y: 0 }, { rotation: 30 })).toMatchObject({ positionX: 50, positionY: 50 })
  expect(pullSticker('se', { x: -500, y: -500 })).not.toMatchObject({ widthPercent: 0 })
})

test.each([
  [44, 45],
  [40, 40],
  [190, -170],
])('turned to %i degrees it stands at %i', (pulled, stands) => {
  const from = handlePoint(box, 'rotate')
  const angle = ((pulled - 90) * Math.PI) / 180
  const changes: Partial<StickerStyle>[] = []
  editSticker({ box, frame }, style, { grip: 'rotate', from, snaps: true }, (patch) => changes.push(patch))({
    x: box.x + 100 * Math.cos(angle),
    y: box.y + 100 * Math.sin(angle),
  })
  expect(changes[0]?.rotation).toBeCloseTo(stands)
})

test('a text grows as a whole at its corners, and breaks anew at its sides', () => {
  const text = { id: 't', text: '今天天气很好我们去公园', style: defaultTextStyle() }
  const textBox = { ...frame, width: 400, height: 77 }
  const pull = (grip: Grip, to: Point) => {
    const changes: number[][] = []
    const onTimelineTextBoxChange = (_id: string, ...change: number[]) => changes.push(change)
    const from = handlePoint(textBox, grip as 'se')
    editText({ box: textBox, frame }, text, { grip, from, snaps: true }, { onTimelineTextBoxChange })(to)
    return changes[0] ?? []
  }
  const corner = handlePoint(textBox, 'se')
  const [, , , doubled] = pull('se', { x: 2 * corner.x - textBox.x, y: 2 * corner.y - textBox.y })
  expect(doubled).toBeCloseTo(200)
  const [narrow, , , scale] = pull('e', { x: textBox.x + 100, y: textBox.y })
  expect([narrow, scale]).toEqual([expect.closeTo(0.5, 1), 100])
  // Pulled over its own middle it gets small, but stays readable.
  expect(pull('se', { x: 0, y: 0 })[3]).toBeCloseTo((14 / 32) * 100)
})

test('a video stays within the limits of its settings', () => {
  const start: VideoTransform = { scale: 100, x: 0, y: 0, opacity: 100, rotation: 0 }
  const pull = (grip: Grip, to: Point) => {
    const changes: Partial<VideoTransform>[] = []
    const from = grip === 'move' ? frame : handlePoint(frame, grip)
    editVideo({ box: frame, frame }, start, { grip, from, snaps: true }, (patch) => changes.push(patch))(to)
    return changes[0]
  }
  expect(pull('move', { x: 9000, y: 489 })).toEqual({ x: 50, y: 1 })
  expect(pull('nw', { x: -9000, y: 0 })).toEqual({ scale: 400 })
})

test('handles can be taken whatever the size of their box', () => {
  const stage = { width: 600, height: 500 }
  const boxes = [
    { ...frame, x: 300, y: 250, width: 2, height: 2 },
    { ...frame, x: 300, y: 250, width: 5000, height: 5000, rotation: 20 },
    { ...frame, x: 0, y: 0, width: 80, height: 40 },
  ]
  for (const small of boxes) {
    const places = Object.values(placeHandles(small, HANDLES, stage))
    expect(places.every(({ x, y }) => x >= 0 && y >= 0 && x <= stage.width && y <= stage.height)).toBe(true)
  }
  const [tiny] = boxes
  const apart = tiny && placeHandles(tiny, ['nw', 'se'], stage)
  expect((apart?.se?.x ?? 0) - (apart?.nw?.x ?? 0)).toBeGreaterThanOrEqual(24)
})
