import { afterEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { type Mounted, mount, settled } from '../../../../testing/mount'
import { ShotScriptEditor, type ShotScriptEditorProps } from './line-editor'

let view: Mounted
let lines: string[]
let redraw: (texts: string[]) => void
const commit = vi.fn()
afterEach(() => {
  view.unmount()
  commit.mockClear()
})

const field = (index: number) =>
  document.querySelector<HTMLTextAreaElement>(`[data-testid=shot-script-line-${index}]`) as HTMLTextAreaElement
const button = (name: string) => document.querySelector<HTMLElement>(`[data-testid=shot-script-${name}]`) as HTMLElement
const caretAt = (index: number, place: number) => {
  field(index).focus()
  field(index).setSelectionRange(place, place)
}

function open(texts: string[], props: Partial<ShotScriptEditorProps> = {}) {
  lines = texts
  redraw = (changed) => {
    lines = changed
    view.draw(element())
  }
  const element = () => (
    <>
      <ShotScriptEditor variant="compact" {...props} texts={lines} onChange={redraw} onBlurCommit={commit} />
      <button type="button" id="outside">
        outside
      </button>
    </>
  )
  view = mount(element())
}
const leave = () => document.getElementById('outside')?.focus()

test('typing, pasting, undo and selection are those of a plain field', async () => {
  open(['早晚各两滴', 'second'])
  caretAt(0, 2)
  await userEvent.keyboard('XY')
  expect([lines[0], field(0).selectionStart]).toEqual(['早晚XY各两滴', 4])
  field(0).setSelectionRange(2, 4)
  document.execCommand('insertText', false, 'pasted\ntext')
  expect(lines[0]).toBe('早晚pasted\ntext各两滴')
  document.execCommand('undo')
  expect(lines[0]).toBe('早晚XY各两滴')
  expect(commit).not.toHaveBeenCalled()
})

test('characters that are being chosen survive what happens to the other lines', async () => {
  open(['你', 'b'])
  caretAt(0, 1)
  await cdp().send('Input.imeSetComposition', { text: 'hao', selectionStart: 3, selectionEnd: 3 })
  expect([lines[0], field(0).value]).toEqual(['你', '你hao'])
  redraw(['你', 'late answer'])
  expect(field(0).value).toBe('你hao')
  await cdp().send('Input.insertText', { text: '好' })
  expect([lines, field(0).value]).toEqual([['你好', 'late answer'], '你好'])
})

test('leaving the shot commits once, without blank lines', async () => {
  open(['a', '  ', ''])
  field(0).focus()
  field(1).focus()
  await settled()
  expect(commit).not.toHaveBeenCalled()
  leave()
  expect(commit.mock.calls).toEqual([[['a']]])
  expect(lines).toEqual(['a'])
})

test('lines are added and deleted by keyboard', async () => {
  open(['a'])
  button('add-line').focus()
  await userEvent.keyboard('{Enter}')
  await userEvent.keyboard('b')
  expect(lines).toEqual(['a', 'b'])
  button('delete-0').focus()
  await userEvent.keyboard('{Enter}')
  await userEvent.keyboard('{Enter}')
  expect(lines).toEqual(['b'])
  expect(commit).toHaveBeenLastCalledWith(['b'])
})

test('a blank line does not move the one that is being deleted', async () => {
  open(['a', '', 'c'])
  field(1).focus()
  button('delete-2').click()
  await settled()
  button('delete-confirm-submit').click()
  expect(lines).toEqual(['a'])
})

test('without wrapping, Enter begins the next line', async () => {
  open(['a', 'c'], { variant: 'default' })
  caretAt(0, 1)
  await userEvent.keyboard('{Enter}')
  await userEvent.keyboard('b')
  expect(lines).toEqual(['a', 'b', 'c'])
})

test('risk words are marked until the line is edited; a scan locks all lines', async () => {
  const risks = { riskLexicon: [{ word: '最好', suggestion: '很好' }], riskHitLines: new Set([0]) }
  open(['最好用', 'b'], { ...risks, showRiskHighlights: true })
  expect(document.querySelector('mark')?.textContent).toBe('最好')
  field(0).click()
  await settled()
  expect([document.querySelector('mark'), document.activeElement]).toEqual([null, field(0)])
  view.unmount()
  open(['最好用', 'b'], { ...risks, riskLaserScanning: true, revealedRiskLines: new Set([0]) })
  expect([field(0).disabled, field(1).readOnly, button('delete-0')]).toEqual([true, true, null])
})
