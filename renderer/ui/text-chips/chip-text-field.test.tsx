/*
 * Drives the chip field in a real browser, with real keys, an input method and the mouse, since
 * the browser itself does the editing. `Host` holds the text as a parent would, and the tests
 * compare three things: the reported value, the marks drawn behind the text and the caret's
 * offset.
 */
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { type Mounted, mount, settled } from '../../testing/mount'
import { ChipTextField } from './chip-text-field'
import { selectionIn, selectText } from './field-text'

/**
 * A chip is 图 with 1, 2 or 3 and no further digit, so 图2 is one and 图23 is not.
 */
const findChips = (text: string) =>
  [...text.matchAll(/图[123](?!\d)/g)].map(({ index, 0: chip }) => ({ start: index, end: index + chip.length }))

let page: Mounted
let value = ''
let setValue: (text: string) => void
const onChange = vi.fn()
const onChipClick = vi.fn()

/**
 * Hands its text and setter out to the tests, so they can read the value and also change it from
 * outside the field.
 */
function Host({ first }: { first: string }) {
  const [text, setText] = useState(first)
  value = text
  setValue = setText
  return (
    <ChipTextField
      label="提示词"
      value={text}
      findChips={findChips}
      onChipClick={onChipClick}
      onChange={(next) => {
        onChange(next)
        setText(next)
      }}
    />
  )
}
const field = () => document.querySelector<HTMLElement>('[role=textbox]') ?? expect.fail()
const marks = () => [...document.querySelectorAll('mark')].map(({ textContent }) => textContent)
const caret = () => selectionIn(field())
/**
 * Puts the caret at the end unless told otherwise, and waits until the field has dealt with the
 * new selection.
 */
const open = async (text: string, at = text.length) => {
  page = mount(<Host first={text} />)
  field().focus()
  selectText(field(), at, at)
  await settled()
}
const press = async (keys: string) => {
  await userEvent.keyboard(keys)
  await settled()
}
afterEach(() => {
  page.unmount()
  vi.resetAllMocks()
})

test('what names a chip becomes one while typing, and ends to be one', async () => {
  await open('把')
  await press('图2')
  expect([value, marks()]).toEqual(['把图2', ['图2']])
  await press('3')
  expect([value, marks()]).toEqual(['把图23', []])
  await press('{Control>}z{/Control}')
  // Says only that something was undone, as how many typed letters one undo takes is up to the
  // browser.
  expect(value).not.toBe('把图23')
})

test('a chip is passed, selected and deleted whole, and undo brings it back', async () => {
  await open('将图1换成图2。')
  await press('{ArrowLeft}{ArrowLeft}')
  // The first key passes the full stop, from 8 to 7; the second jumps over 图2, which spans 5 to 7.
  expect(caret()?.focus).toBe(5)
  await press('{ArrowRight}')
  expect(caret()?.focus).toBe(7)
  await press('{Shift>}{ArrowLeft}{/Shift}')
  expect(caret()).toEqual({ anchor: 7, focus: 5 })
  // The arrow first collapses the selection to its right end, 7, so Backspace meets the chip with
  // no selection.
  await press('{ArrowRight}{Backspace}')
  expect(value).toBe('将图1换成。')
  await press('{Control>}z{/Control}')
  expect(value).toBe('将图1换成图2。')
  // Right behind 图1, where deleting by word must take the chip and leave 将 before it.
  selectText(field(), 3, 3)
  await press('{Control>}{Backspace}{/Control}')
  expect(value).toBe('将换成图2。')
  await press('{Control>}z{/Control}')
  // Between 图 and 1, a place where the caret may not rest; it is moved to the chip's end.
  selectText(field(), 2, 2)
  await settled()
  expect(caret()?.focus).toBe(3)
})

test('an input method writes beside chips; its text is reported once, when it is chosen', async () => {
  await open('将图1')
  // Ordinary key presses start no composition, so the browser's debugging protocol plays the input
  // method.
  const session = cdp() as unknown as { send: (method: string, values: object) => Promise<unknown> }
  for (const text of ['h', 'hu', 'huan'])
    await session.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await settled()
  expect(field().textContent).toBe('将图1huan')
  // The letters are in the field already, but a composition is not reported until it ends.
  expect(onChange).not.toHaveBeenCalled()
  // Replaces the composed letters and ends the composition.
  await session.send('Input.insertText', { text: '换成图2' })
  await settled()
  expect(onChange.mock.calls).toEqual([['将图1换成图2']])
  expect(marks()).toEqual(['图1', '图2'])
  await press('{Control>}z{/Control}')
  expect(value).toBe('将图1')
})

test('formatted text comes in plain; line breaks stay, but not at the end', async () => {
  await open('')
  // The field takes plain text only, so the bold tag is dropped and its letters stay.
  document.execCommand('insertHTML', false, '<b>图1</b>')
  await press('{Enter}第二行{Enter}{Enter}')
  // Both breaks at the end are left out of the value, while the one between the lines stays.
  expect(value).toBe('图1\n第二行')
  // Text nodes alone: an element in the field would mean that formatting had got in.
  expect(field().children).toHaveLength(0)
})

test('a text from outside takes the place of the old one, with the caret at its end', async () => {
  await open('旧')
  setValue('将图3放大')
  await settled()
  // The new text has five characters. The caret is placed only because the field still has the
  // focus from `open`.
  expect(caret()?.focus).toBe(5)
  await press('些')
  expect(value).toBe('将图3放大些')
  const mark = document.querySelector('mark')?.getBoundingClientRect() ?? expect.fail()
  // The mark lies behind the field and cannot be clicked itself, so the click goes to the field, 4
  // pixels into the mark's place.
  await userEvent.click(field(), { position: { x: mark.x - field().getBoundingClientRect().x + 4, y: 20 } })
  expect(onChipClick).toHaveBeenCalledWith({ start: 1, end: 3 })
})
