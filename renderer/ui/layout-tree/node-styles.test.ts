/*
 * Checks the functions that turn design nodes into CSS, without mounting anything. Boxes, paints
 * and text styles are compared as whole objects, so an unexpected property fails a test as much as
 * a wrong one, although toEqual ignores keys that are undefined.
 */
import { expect, test } from 'vitest'
import { nodeBoxStyle, scaledBoxStyle } from './box-style'
import { controlKindOf } from './control-kind'
import type { LayoutNode } from './layout-node'
import { fillPaint } from './paint'
import { nodeTextStyle } from './text-style'

/**
 * Has neither alpha nor opacity, so it comes out with an alpha of 1.
 */
const red = { type: 'SOLID', color: { r: 1, g: 0, b: 0 } }

test('a stretched page widens boxes and leaves strokes, paddings and radii alone', () => {
  const node: LayoutNode = { x: 10, y: 5, width: 100, height: 20, paddingLeft: 4, cornerRadius: 6, strokes: [red] }
  // Only sx differs from 1: left goes from 10 to 20 and width from 100 to 200, while the padding
  // of 4 and the radius of 6 stay. One given padding brings the other three along as 0, and a
  // stroke without thickness is 1px wide.
  expect(scaledBoxStyle(node, { sx: 2, sy: 1 })).toEqual({
    position: 'absolute',
    left: 20,
    top: 5,
    width: 200,
    height: 20,
    paddingTop: 0,
    paddingRight: 0,
    paddingBottom: 0,
    paddingLeft: 4,
    border: '1px solid rgba(255, 0, 0, 1)',
    borderRadius: 6,
  })
})

// Each row holds a title, a node and the styles expected besides the position. In the shadow row
// the effect's opacity of 0.5 wins over the colour's 0.2, and the missing channels count as 0.
test.each<[string, LayoutNode, object]>([
  ['a table header without strokes', { tableHeader: true }, { borderBottom: '1px solid rgba(231,231,231,1)' }],
  ['a column without strokes draws no other border either', { tableCol: true, tableHeader: true }, {}],
  ['a dashed box', { dashBorder: true, strokes: [red] }, { border: '1px dashed rgba(255, 0, 0, 1)' }],
  ['a hidden first fill hides the second', { fills: [{ ...red, visible: false }, red] }, {}],
  [
    'an inner shadow takes its alpha from the effect',
    { effects: [{ type: 'INNER_SHADOW', color: { a: 0.2 }, opacity: 0.5, offset: { y: 2 }, radius: 4 }] },
    { boxShadow: 'inset 0px 2px 4px 0px rgba(0, 0, 0, 0.5)' },
  ],
  [
    'a picture',
    { fills: [{ type: 'IMAGE', imageUrl: 'images/a.png' }] },
    {
      backgroundImage: 'url(images/a.png)',
      backgroundSize: 'cover',
      backgroundPosition: 'center',
      backgroundRepeat: 'no-repeat',
    },
  ],
])('%s', (_name, node, style) => {
  // The rows give no x or y, hence the relative position; the node of the test above has both and
  // is absolute.
  expect(nodeBoxStyle(node)).toEqual({ position: 'relative', ...style })
})

test('gradients run from left to right unless they are turned', () => {
  const gradientStops = [
    { color: { r: 1, g: 1, b: 1, a: 0.5 }, position: 0 },
    { color: { r: 0, g: 0, b: 0 }, position: 0.255 },
  ]
  // The first stop keeps its own alpha, the second falls back to the paint's default opacity of 1,
  // and 25.5% is rounded to 26%.
  const stops = 'rgba(255, 255, 255, 0.5) 0%, rgba(0, 0, 0, 1) 26%'
  // Gradients are drawn even when marked as hidden.
  const paint = { type: 'GRADIENT_LINEAR', gradientStops, visible: false }
  expect(fillPaint([paint])).toBe(`linear-gradient(90deg, ${stops})`)
  // The first column of the matrix sets the angle: 0 and -1 give atan2(0, 1), which is 0deg.
  const down = [
    [0, 1, 0],
    [-1, 0, 1],
  ]
  expect(fillPaint([{ ...paint, gradientTransform: down }])).toBe(`linear-gradient(0deg, ${stops})`)
})

// At font size 14 the limit for one line is 1.6 * 14 = 22.4. A height of 20 is below it and
// becomes the line height; 40 is above, so the line height is 1.25 * 14 = 17.5, rounded down to
// 17. A line height given in pixels comes first, and a picture fill yields no colour.
test.each<[LayoutNode, object]>([
  [
    { fontSize: 14, height: 20 },
    { fontSize: 14, lineHeight: '20px', whiteSpace: 'nowrap' },
  ],
  [
    { fontSize: 14, height: 40 },
    { fontSize: 14, lineHeight: '17px' },
  ],
  [
    { fontSize: 14, lineHeight: { value: 22, unit: 'PIXELS' } },
    { fontSize: 14, lineHeight: '22px' },
  ],
  [{ fontWeight: 500, fills: [{ type: 'IMAGE', imageUrl: 'a' }] }, { fontWeight: 500 }],
])('text %j', (node, style) => {
  expect(nodeTextStyle(node)).toEqual(style)
})

test('font styles and the kinds of controls are read from names', () => {
  const weightOf = (style: string) => nodeTextStyle({ fontName: { family: 'Inter', style } })
  // "SemiBold" also contains "Bold", so this fails if the patterns are tried in another order.
  // "Regular" matches none and leaves the weight unset.
  expect(['SemiBold Italic', 'Bold', 'Medium', 'Regular'].map((style) => weightOf(style).fontWeight)).toEqual([
    600,
    700,
    500,
    undefined,
  ])
  expect(weightOf('SemiBold Italic').fontStyle).toBe('italic')
  const names = ['icon-button(close)', 'Tab item', 'tab-bar', 'search input', 'Textarea', 'panel']
  expect(names.map(controlKindOf)).toEqual(['button', 'tab', undefined, 'input', 'textarea', undefined])
})
