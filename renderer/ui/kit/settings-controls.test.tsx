/*
 * Exercises three pieces of the settings kit in a real browser: a numeric field, the colour button
 * with its pop-over, and the busy state of a "more" button. Each test mounts its own tree into the
 * shared `page`, which is unmounted after every test, so a test has to assign `page` before it
 * ends. The values passed in stay fixed while callbacks only collect what is reported, which keeps
 * apart what a control reports and what it shows.
 */
import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Mounted, mount } from '../../testing/mount'
import { ColorPopoverButton } from './color-picker'
import { NumericField } from './numeric-field'
import { useLoadMoreFeedback } from './use-load-more-feedback'

let page: Mounted
afterEach(() => page.unmount())

/**
 * The cast hides a null from the compiler. The pop-over checks below depend on that null once
 * nothing matches.
 */
const find = <Found extends Element>(selector: string) => document.querySelector(selector) as Found

test('a number counts when its field is left; steps start from the value, not from what is typed', async () => {
  const reported: number[] = []
  page = mount(
    <NumericField value={40} min={1} max={100} ariaLabel="字号" onChange={(value) => reported.push(value)} />,
  )
  const input = find<HTMLInputElement>('input')
  // With 40 held by the caller, "0" is raised to the minimum and reported as 1, "abc" reports
  // nothing, and the arrow gives 40 + 1 = 41 although 7 was typed. The field shows 40 again each
  // time, since the caller never passes a new value.
  for (const [text, keys] of [
    ['0', '{Enter}'],
    ['abc', '{Enter}'],
    ['7', '{ArrowUp}'],
  ] as const) {
    await userEvent.fill(input, text)
    await userEvent.keyboard(keys)
    expect(input.value).toBe('40')
  }
  expect(reported).toEqual([1, 41])
  // One step up from 0.95 would be 1.05, so the maximum cuts it to 1.
  page.draw(<NumericField value={0.95} max={1} step={0.1} integer={false} onChange={(value) => reported.push(value)} />)
  find<HTMLElement>('.stepper button').click()
  expect(reported.at(-1)).toBe(1)
})

test('the colours open in the window, take a pasted code and close with the scrolled button', async () => {
  const picked: string[] = []
  page = mount(
    <div id="inspector" style={{ height: 200, overflow: 'auto' }}>
      <ColorPopoverButton value="#336699" onChange={(color) => picked.push(color)} />
      <div style={{ height: 1000 }} />
    </div>,
  )
  const button = find<HTMLElement>('.swatch')
  const picker = () => find<HTMLElement>('[data-testid=color-picker-popover]')
  await userEvent.click(button)
  // The second input is skipped; the third holds the green part.
  const [hex, , green] = picker().querySelectorAll('input')
  // Five digits make no complete colour: nothing is reported and the field keeps showing the old
  // code.
  await userEvent.fill(hex as Element, '#ff7a4')
  expect(hex?.value).toBe('#336699')
  await userEvent.fill(hex as Element, 'FF7A45')
  // 128 is 80 in hexadecimal, so #ff7a45 becomes #ff8045. The `value` prop is still #336699, so
  // the change must build on the colour pasted just before.
  await userEvent.fill(green as Element, '128')
  expect(picked).toEqual(['#ff7a45', '#ff8045'])
  expect(picker().getBoundingClientRect().right).toBeLessThanOrEqual(innerWidth)
  await userEvent.keyboard('{Escape}')
  expect(picker()).toBeNull()
  await userEvent.click(button)
  find<HTMLElement>('#inspector').scrollTop = 500
  // Scroll events arrive later than the assignment, hence the polling.
  await expect.poll(picker).toBeNull()
})

function More({ loading, onDone }: { loading: boolean; onDone: () => void }) {
  const { busy, start } = useLoadMoreFeedback({ loading, onDone })
  return (
    <button type="button" disabled={busy} onClick={start}>
      more
    </button>
  )
}

test('"more" stays busy until the load it brought about has ended', async () => {
  let ended = 0
  const more = (loading: boolean) => <More loading={loading} onDone={() => ended++} />
  page = mount(more(false))
  const button = find<HTMLButtonElement>('button')
  button.click()
  // The load has to show up within the shortest busy time of 300 ms; otherwise the hook would find
  // nothing loading and end the feedback.
  page.draw(more(true))
  // Waiting 400 ms outlasts that shortest time, so only the running load can still keep the button
  // disabled.
  await new Promise((resolve) => setTimeout(resolve, 400))
  expect([button.disabled, ended]).toEqual([true, 0])
  page.draw(more(false))
  await expect.poll(() => button.disabled).toBe(false)
  expect(ended).toBe(1)
})
