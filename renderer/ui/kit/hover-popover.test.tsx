import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Mounted, mount } from '../../testing/mount'
import { HoverPopover } from './hover-popover'

let page: Mounted
afterEach(() => page.unmount())

const focused = () => document.activeElement?.textContent
const popover = () => document.querySelector('.pop')

test('the keyboard goes into what the focus opened, through it, and back', async () => {
  page = mount(
    <HoverPopover entersOnPress trigger={<button type="button">音量</button>}>
      {(close) => (
        <>
          <button type="button">小</button>
          <button type="button" onClick={close}>
            大
          </button>
        </>
      )}
    </HoverPopover>,
  )
  await userEvent.keyboard('{Tab}')
  for (const leave of ['{Escape}', '{Enter}']) {
    await expect.poll(popover).toBeTruthy()
    await userEvent.keyboard('{Enter}')
    expect(focused()).toBe('小')
    await userEvent.keyboard('{Tab}{Tab}{Tab}')
    expect(focused()).toBe('大')
    await userEvent.keyboard(leave)
    await expect.poll(popover).toBeNull()
    expect(focused()).toBe('音量')
    await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Tab}')
  }
})
