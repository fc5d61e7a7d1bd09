/*
 * Makes the browser treat a chip in an editable field as one character, by correcting the
 * selection after it has moved and taking over deletions that would cut a chip. One effect
 * registers the listeners, which share two flags: whether the last key went back and whether a
 * pointer is down. Decisions are made on plain text offsets: selectionIn reads them, the chip
 * rules adjust them and selectText writes them back. A caret is corrected on selectionchange, a
 * drag only once the pointer is up, and a deletion in beforeinput, while the text is still
 * unchanged.
 */
import { type RefObject, useEffect } from 'react'
import { useLatest } from '../use-latest'
import { selectionIn, selectText, type TextSelection } from './field-text'
import { caretBesideChips, type TextChip, widenToChips } from './text-chips'

/** What the keys for deleting take away beside a caret. */
const REACH: Partial<Record<string, [direction: 'backward' | 'forward', by: string]>> = {
  deleteContentBackward: ['backward', 'character'],
  deleteContentForward: ['forward', 'character'],
  deleteWordBackward: ['backward', 'word'],
  deleteWordForward: ['forward', 'word'],
  deleteSoftLineBackward: ['backward', 'lineboundary'],
  deleteSoftLineForward: ['forward', 'lineboundary'],
}

/** The browser does not tell the stretch that it will delete, but it selects the same one. */
function deletedText(field: HTMLElement, inputType: string, { anchor, focus }: TextSelection): [number, number] {
  const reach = anchor === focus && REACH[inputType]
  // This moves the real selection: with the caret at 8, Backspace leaves anchor 8 and focus 7. The
  // caller has to restore the caret if it lets the browser do the deleting.
  if (reach) document.getSelection()?.modify('extend', ...reach)
  const selection = selectionIn(field)
  return selection ? [selection.anchor, selection.focus] : [anchor, focus]
}

/** Chips are passed, selected and deleted as one character. */
export function useWholeChips(field: RefObject<HTMLElement | null>, chips: readonly TextChip[]): void {
  // The handlers read latest.current at the moment of the event, so chips need not be among the
  // effect's dependencies.
  const latest = useLatest(chips)
  useEffect(() => {
    const element = field.current
    if (!element) return
    let goesBack = false
    let isPressed = false

    const keepCaretOut = () => {
      if (isPressed) return
      const selection = selectionIn(element)
      if (!selection) return
      const { anchor, focus } = selection
      const kept = caretBesideChips(latest.current, focus, goesBack)
      // Setting the selection fires selectionchange again. That round changes nothing, because a
      // chip's edge does not count as inside it.
      if (kept !== focus) selectText(element, anchor === focus ? kept : anchor, kept)
    }
    const press = () => {
      isPressed = true
      goesBack = false
    }
    const noteKey = ({ key }: KeyboardEvent) => {
      goesBack = key === 'ArrowLeft'
    }
    // Moving the selection under a pressed pointer would end its drag.
    const release = () => {
      if (!isPressed) return
      isPressed = false
      const selection = selectionIn(element)
      if (!selection) return
      const { anchor, focus } = selection
      if (anchor === focus) return keepCaretOut()
      const [start, end] = widenToChips(latest.current, Math.min(anchor, focus), Math.max(anchor, focus))
      // Turned back to the direction of the drag, so that Shift with an arrow key still moves the
      // end that the user was dragging.
      const [from, to] = anchor < focus ? [start, end] : [end, start]
      if (from !== anchor || to !== focus) selectText(element, from, to)
    }
    const deleteWhole = (event: InputEvent) => {
      const caret = selectionIn(element)
      if (!caret || event.isComposing || !event.inputType.startsWith('delete')) return
      const deleted = deletedText(element, event.inputType, caret)
      const [start, end] = widenToChips(latest.current, Math.min(...deleted), Math.max(...deleted))
      // Widening can only lengthen the stretch, so an equal length means that no chip was cut and
      // the browser may delete by itself. For a chip from 3 to 8 and Backspace at 8, the stretch 7
      // to 8 becomes 3 to 8: five characters against one, so the deletion is taken over.
      if (end - start === Math.abs(deleted[0] - deleted[1])) return selectText(element, caret.anchor, caret.focus)
      event.preventDefault()
      selectText(element, start, end)
      document.execCommand('delete')
    }
    document.addEventListener('selectionchange', keepCaretOut)
    element.addEventListener('pointerdown', press)
    window.addEventListener('pointerup', release)
    element.addEventListener('keydown', noteKey)
    element.addEventListener('beforeinput', deleteWhole)
    return () => {
      document.removeEventListener('selectionchange', keepCaretOut)
      element.removeEventListener('pointerdown', press)
      window.removeEventListener('pointerup', release)
      element.removeEventListener('keydown', noteKey)
      element.removeEventListener('beforeinput', deleteWhole)
    }
  }, [field, latest])
}
