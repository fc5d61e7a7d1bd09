/*
 * Checks, in a mounted page, that switching tabs moves the panes without rebuilding them. One test
 * types into a pane that is then hidden, the other gives focus to a field in a pane that has just
 * become active.
 */
import { afterEach, expect, test } from 'vitest'
import { type Mounted, mount } from '../../testing/mount'
import { AnimatedTabPanels } from './animated-tab-panels'

let page: Mounted | undefined
afterEach(() => page?.unmount())

const TABS = [{ value: 'text' }, { value: 'voice' }]
const drawTabs = (active: string) => (
  <AnimatedTabPanels active={active} tabs={TABS} style={{ width: 300 }}>
    {(value) => <input aria-label={value} />}
  </AnimatedTabPanels>
)

test('switching tabs keeps what was typed in the other panes', () => {
  page = mount(drawTabs('text'))
  const input = page.container.querySelector('input') as HTMLInputElement
  // Written straight to the element, past React, so it lasts only as long as this same input stays
  // mounted.
  input.value = '早晚各两滴'
  page.draw(drawTabs('voice'))
  const hidden = () => [...(page?.container.querySelectorAll('[aria-hidden]') ?? [])].map((pane) => pane.ariaHidden)
  expect(hidden()).toEqual(['true', 'false'])
  expect(page.container.querySelector('input')?.value).toBe('早晚各两滴')
  // No tab has this value, so the track rests at the first pane while both panes count as hidden.
  page.draw(drawTabs('gone'))
  expect(hidden()).toEqual(['true', 'true'])
})

test('a field that gets the focus while its pane slides in leaves the panes in their places', () => {
  page = mount(drawTabs('text'))
  const panels = page.container.firstElementChild
  // Nothing slides from where it has never been.
  expect(panels?.clientWidth).toBe(300)
  page.draw(drawTabs('voice'))
  panels?.querySelector<HTMLElement>('[aria-label=voice]')?.focus()
  expect(panels?.contains(document.activeElement)).toBe(true)
  // Browsers scroll a focused field into view, which would add to the track's own shift.
  expect(panels?.scrollLeft).toBe(0)
})
