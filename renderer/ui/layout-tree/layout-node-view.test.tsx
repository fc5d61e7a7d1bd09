/*
 * Mounts LayoutNodeView in a real browser and checks measured boxes, computed styles, focus and
 * typing. Each test builds a small design tree, draws it under a DesignScaleProvider and finds the
 * elements by their data-tresk-id. Several tests pass override maps and observe what the page's
 * callbacks receive.
 */
import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Mounted, mount, settled } from '../../testing/mount'
import { DesignScaleProvider } from '../design-scale'
import type { LayoutNode } from './layout-node'
import { LayoutNodeView, type LayoutNodeViewProps } from './layout-node-view'

/**
 * Each test must assign its mount here, because the hook below unmounts whatever it holds.
 */
let page: Mounted
afterEach(() => page.unmount())

/**
 * The root is pinned to the corner, so measured positions read as offsets from it. Props are
 * spread last and can replace that style.
 */
const draw = (node: LayoutNode, props: Partial<LayoutNodeViewProps> = {}, sx = 1, sy = 1) => (
  <DesignScaleProvider sx={sx} sy={sy}>
    <LayoutNodeView node={node} style={{ position: 'absolute', left: 0, top: 0 }} {...props} />
  </DesignScaleProvider>
)
const element = (id: string) => page.container.querySelector<HTMLElement>(`[data-tresk-id="${id}"]`)
/**
 * A missing element measures as four zeros instead of throwing. Rounding to a tenth of a pixel
 * absorbs fractions left by the layout.
 */
const box = (id: string) => {
  const { left, top, width, height } = element(id)?.getBoundingClientRect() ?? new DOMRect()
  return [left, top, width, height].map((value) => Math.round(value * 10) / 10)
}
const frame = (id: string, [x, y, width, height]: number[], more: LayoutNode = {}): LayoutNode => ({
  id,
  type: 'FRAME',
  x,
  y,
  width,
  height,
  ...more,
})

test('a navigation rail keeps its items; the spacer takes the extra height, what is beside it the width', () => {
  const rail = frame('rail', [0, 0, 60, 800], {
    name: 'nav-rail',
    children: [
      frame('home', [10, 10, 40, 40]),
      frame('space', [0, 60, 60, 600], { navSpace: true }),
      frame('help', [10, 700, 40, 40], { children: [frame('mark', [5, 5, 10, 10])] }),
    ],
  })
  const tree = frame('page', [0, 0, 400, 800], {
    children: [rail, frame('main', [60, 0, 340, 800], { navSibling: true })],
  })
  // The width doubles and the height grows by 1.2, so the rail gains 800 * 1.2 - 800 = 160 pixels
  // of height.
  page = mount(draw(tree, {}, 2, 1.2))
  // The spacer grows from 600 to 760 and `help` moves from 700 to 860. `mark` lies at 865, only 5
  // below its parent, which shows that the shift is added once and not again at each level. `main`
  // starts at 60 and takes 400 * 2 - 60 = 740.
  expect(['rail', 'home', 'space', 'help', 'mark', 'main'].map(box)).toEqual([
    [0, 0, 60, 960],
    [10, 10, 40, 40],
    [0, 60, 60, 760],
    [10, 860, 40, 40],
    [15, 865, 10, 10],
    [60, 0, 740, 960],
  ])
})

test('a page hangs its texts, clicks, rows and own drawings on node ids', async () => {
  const clicks: string[] = []
  const tree = frame('page', [0, 0, 400, 400], {
    children: [
      frame('send', [0, 0, 100, 40], {
        name: 'send-button',
        children: [{ id: 'label', type: 'TEXT', x: 30.1, y: 10, width: 40, height: 20, characters: '发送' }],
      }),
      frame('table', [0, 50, 400, 100]),
      frame('composer', [10, 200, 100, 50]),
      frame('tabs', [0, 300, 400, 40], { name: '浏览器标签栏', children: [frame('tab', [0, 0, 10, 10])] }),
      frame('icon', [200, 0, 20, 20], { svgKey: 'home', children: [{ id: 'vector', type: 'VECTOR' }] }),
    ],
  })
  page = mount(
    draw(
      tree,
      {
        interactive: { send: { onClick: () => clicks.push('send'), style: { color: 'rgb(1, 2, 3)' } } },
        textOverrides: { label: '停止\n生成' },
        childInjections: { table: [{ id: 'row-4', type: 'TEXT', x: 0, y: 0, characters: '第四行' }] },
        slotOverrides: {
          composer: { render: (_node, style) => <textarea data-testid="composer" style={style} defaultValue="" /> },
        },
      },
      2,
    ),
  )
  // The label has no colour of its own here; it takes the one from its parent's interactive
  // override.
  expect(getComputedStyle(element('label') as Element).color).toBe('rgb(1, 2, 3)')
  expect([element('label')?.dataset.centered, element('label')?.textContent]).toEqual(['true', '停止\n生成'])
  // The label's middle, 30.1 + 20, is within 4 units of the button's 50, so left is (100 * 2 - 40)
  // / 2 = 80 and not the scaled 60.2.
  expect(box('label').slice(0, 1)).toEqual([80])
  expect(element('table')?.textContent).toBe('第四行')
  expect(page.container.querySelector('[data-testid=composer]')?.getBoundingClientRect().width).toBe(200)
  // The tab goes with its dropped tab bar, and the vector is not drawn because the icon stands for
  // its whole node.
  expect([element('tab'), element('vector')]).toEqual([null, null])
  expect(element('icon')?.dataset.homeNav).toBe('true')
  // Enter reaches the handler through onKeyDown, and the click on the label bubbles up to the
  // button, so each way counts once.
  element('send')?.focus()
  await userEvent.keyboard('{Enter}')
  element('label')?.click()
  expect(clicks).toEqual(['send', 'send'])
})

test('nothing is written into a text while somebody types in it', async () => {
  const typed: string[] = []
  const title: LayoutNode = { id: 'title', type: 'TEXT', x: 0, y: 0, width: 200, height: 20, fontSize: 14 }
  const withTitle = (initialValue: string) =>
    draw(title, {
      editableTexts: { title: { initialValue, placeholder: '标题', onChange: (text) => typed.push(text) } },
    })
  page = mount(withTitle(''))
  expect(getComputedStyle(element('title') as Element, '::before').content).toBe('"标题"')
  element('title')?.focus()
  await userEvent.keyboard('ab ')
  // The page offers a new text in the middle of typing; the element must keep what the user wrote.
  page.draw(withTitle('AB'))
  expect(element('title')?.textContent.trimEnd()).toBe('ab')
  element('title')?.blur()
  // Leaving the field triggers another render, and only that one writes the text held back until
  // then.
  await settled()
  expect(element('title')?.textContent).toBe('AB')
  // Blur reports the text once more, so only the first two calls are compared.
  expect(typed.slice(0, 2)).toEqual(['a', 'ab'])
  page.draw(withTitle(''))
  // An emptied text must leave no node behind, not even a line break, or the placeholder would
  // stay hidden.
  expect(element('title')?.childNodes).toHaveLength(0)
})

test('a design text box shows only what the page feeds back', async () => {
  const search = frame('search', [0, 0, 200, 32], {
    name: 'search input',
    children: [{ id: 'hint', type: 'TEXT', x: 20, characters: '搜索素材' }],
  })
  const changes: unknown[] = []
  page = mount(draw(search, { onInputChange: (...change) => changes.push(change) }))
  const input = element('search') as HTMLInputElement
  expect([input.placeholder, getComputedStyle(input).paddingLeft]).toEqual(['搜索素材', '20px'])
  await userEvent.fill(input, '精华')
  expect(changes).toEqual([['search', '精华']])
  // No inputValues were passed, so React puts the empty value back although the change was
  // reported.
  expect(input.value).toBe('')
})
