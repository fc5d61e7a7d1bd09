import { useRef } from 'react'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mount } from '../../testing/mount'
import { useSelectAllKey } from './use-select-all-key'

const selectAll = vi.fn()

function Page({ isHidden = false, hasDialog = false }) {
  const grid = useRef<HTMLDivElement>(null)
  useSelectAllKey(grid, selectAll, true)
  return (
    <>
      <input />
      <button type="button">…</button>
      <div ref={grid} tabIndex={-1} hidden={isHidden}>
        …
      </div>
      {hasDialog && (
        <div role="dialog" aria-modal="true">
          …
        </div>
      )}
    </>
  )
}

test.each([
  ['beside the grid', {}, 'button', 1],
  ['in a text field', {}, 'input', 0],
  ['under a dialog', { hasDialog: true }, 'button', 0],
  ['on a page that is not shown', { isHidden: true }, 'button', 0],
])('Ctrl+A %s', async (_, page, focused, times) => {
  selectAll.mockClear()
  const mounted = mount(<Page {...page} />)
  document.querySelector<HTMLElement>(focused)?.focus()
  await userEvent.keyboard('{Control>}a{/Control}')
  expect(selectAll).toHaveBeenCalledTimes(times)
  mounted.unmount()
})
