import { useRef } from 'react'
import { afterEach, expect, test } from 'vitest'
import { type Mounted, mount, settled } from '../../testing/mount'
import { RubberBand } from './rubber-band'
import { useRubberBandSelection } from './use-rubber-band-selection'

const calls: unknown[] = []

function Grid() {
  const grid = useRef<HTMLDivElement>(null)
  const { rect } = useRubberBandSelection({
    containerRef: grid,
    itemSelector: '[data-id]',
    getItemId: (element) => element.dataset.id ?? '',
    onSelectItem: (id, { shift }) => calls.push(['item', id, shift]),
    onSelection: (ids, additive) => calls.push([ids.join(''), additive]),
    onClear: () => calls.push('clear'),
  })
  return (
    <div
      ref={grid}
      id="grid"
      style={{ position: 'fixed', inset: '0 auto auto 0', width: 300, height: 200, overflow: 'auto' }}
    >
      <RubberBand rect={rect} />
      {['a', 'b', 'c', 'd'].map((id, index) => (
        <div
          key={id}
          data-id={id}
          style={{ position: 'absolute', left: 20, top: 20 + index * 100, width: 60, height: 60 }}
        >
          <button type="button">{id}</button>
        </div>
      ))}
    </div>
  )
}

let page: Mounted
afterEach(() => page.unmount())

const point = (type: string, x: number, y: number, more: PointerEventInit = {}) => {
  const target = type === 'pointerdown' ? document.elementFromPoint(x, y) : window
  target?.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX: x, clientY: y, pointerId: 1, ...more }))
}
const drag = (from: [number, number], to: [number, number], more?: PointerEventInit) => {
  point('pointerdown', ...from, more)
  point('pointermove', ...to, more)
  point('pointerup', ...to, more)
}

test('presses, bands and modifiers select what they touch', async () => {
  page = mount(<Grid />)
  await new Promise(requestAnimationFrame)
  await settled()
  drag([200, 10], [50, 130])
  drag([200, 10], [50, 50], { ctrlKey: true })
  drag([60, 70], [62, 71], { shiftKey: true })
  drag([60, 70], [66, 70])
  drag([200, 10], [201, 11])
  drag([200, 10], [201, 11], { ctrlKey: true })
  drag([25, 25], [200, 150])
  expect(calls.splice(0)).toEqual([['ab', false], ['a', true], ['item', 'a', true], 'clear'])
})

test('near an edge the grid scrolls, and the band grows with it', async () => {
  page = mount(<Grid />)
  await new Promise(requestAnimationFrame)
  await settled()
  point('pointerdown', 200, 10)
  point('pointermove', 50, 195)
  const grid = document.getElementById('grid') as HTMLElement
  await expect.poll(() => grid.scrollTop).toBe(180)
  const height = () => document.querySelector('.mix-assets-rubber-band')?.getBoundingClientRect().height
  await expect.poll(height).toBeCloseTo(365, 0)
  point('pointerup', 50, 195)
  expect(calls.splice(0)).toEqual([['abcd', false]])
})
