import { useRef, useState } from 'react'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { toTableShots } from '../../../model/new-project/shots'
import { runBeforeQuitHooks } from '../../../shell/before-quit'
import { mount, settled } from '../../../testing/mount'
import { withLines } from '../document/change-shots'
import { useRowDrag } from './use-row-drag'

function Rows({ onSave }: { onSave?: (order: string) => void }) {
  const board = useRef<HTMLDivElement>(null)
  const stored = ['a', 'b'].map((shotId, index) => ({ shotId, sort: index + 1, scriptText: shotId }))
  const [shots, setShots] = useState(() => toTableShots(stored))
  const save = (ordered: typeof shots) => {
    setShots([...ordered])
    onSave?.(ordered.map(({ shotId }) => shotId).join(''))
  }
  const drag = useRowDrag({ shots, board, onSave: (ordered) => save([...ordered]) })
  return (
    <div ref={board}>
      {(drag.order ?? shots).map(({ shotId, rewriteTexts: [line] }) => (
        <div key={shotId} data-shot-id={shotId}>
          <button type="button" onKeyDown={(event) => drag.moveRowByKey(shotId, event)} />
          <input value={line} onChange={({ target }) => setShots([...withLines(shots, shotId, [target.value])])} />
        </div>
      ))}
    </div>
  )
}

test('words typed into a row that was just moved stay as they were typed', async () => {
  const { container, unmount } = mount(<Rows />)
  container.querySelector('button')?.focus()
  await userEvent.keyboard('{ArrowDown}')
  await settled()
  const fields = () => [...container.querySelectorAll('input')]
  fields()[1]?.focus()
  fields()[1]?.setSelectionRange(0, 0)
  await userEvent.keyboard('123')
  expect(fields().map(({ value }) => value)).toEqual(['b', '123a'])
  unmount()
})

test('a row that was moved by key is saved when the page closes or the program quits right after', async () => {
  const saved: string[] = []
  const moveDown = async () => {
    const page = mount(<Rows onSave={(order) => saved.push(order)} />)
    page.container.querySelector('button')?.focus()
    await userEvent.keyboard('{ArrowDown}')
    return page
  }
  const closed = await moveDown()
  closed.unmount()
  expect(saved).toEqual(['ba'])
  const quit = await moveDown()
  await runBeforeQuitHooks()
  expect(saved).toEqual(['ba', 'ba'])
  quit.unmount()
  expect(saved).toHaveLength(2)
})
