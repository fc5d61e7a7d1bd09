// Offsets into the plain text of an editable element, whose browser may keep that text in several nodes.

/** What the field is worth: line breaks stay, but not those at its end, of which the browser adds one of its own. */
export const editorPlainText = (field: HTMLElement): string => plainText(field.textContent)
const plainText = (text: string): string => text.replaceAll('\u00a0', ' ').replace(/\n+$/, '')

/** The text before a place in the field. */
function offsetOf(field: HTMLElement, node: Node, offset: number): number {
  const before = document.createRange()
  before.setStart(field, 0)
  before.setEnd(node, offset)
  return before.toString().length
}

export interface TextSelection {
  /** Where it began; equal to `focus` for a caret. */
  anchor: number
  /** Where it moves. */
  focus: number
}

/** Nothing when the selection is somewhere else. */
export function selectionIn(field: HTMLElement): TextSelection | undefined {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = document.getSelection() ?? {}
  if (!anchorNode || !focusNode || !field.contains(anchorNode) || !field.contains(focusNode)) return undefined
  return {
    anchor: offsetOf(field, anchorNode, anchorOffset ?? 0),
    focus: offsetOf(field, focusNode, focusOffset ?? 0),
  }
}

function placeOf(field: HTMLElement, offset: number): [Node, number] {
  const nodes = document.createTreeWalker(field, NodeFilter.SHOW_TEXT)
  let left = offset
  let last: Node | null = null
  for (let node = nodes.nextNode(); node; node = nodes.nextNode()) {
    const { length } = node as Text
    if (left <= length) return [node, left]
    left -= length
    last = node
  }
  return last ? [last, (last as Text).length] : [field, 0]
}

export function rangeOf(field: HTMLElement, start: number, end: number): Range {
  const range = document.createRange()
  range.setStart(...placeOf(field, start))
  range.setEnd(...placeOf(field, end))
  return range
}

export const selectText = (field: HTMLElement, anchor: number, focus: number): void =>
  document.getSelection()?.setBaseAndExtent(...placeOf(field, anchor), ...placeOf(field, focus))

export const placeCaretAtOffset = (field: HTMLElement, offset: number): void => selectText(field, offset, offset)
