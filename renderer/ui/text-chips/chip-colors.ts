import { rangeOf } from './field-text'
import type { TextChip } from './text-chips'

// One highlight for each look, shared by all fields: the browser knows them by name.
const NAMES = ['text-chip', 'text-chip-active'] as const

function highlightOf(name: string): Highlight {
  const known = CSS.highlights.get(name)
  if (known) return known
  const made = new Highlight()
  CSS.highlights.set(name, made)
  return made
}

/** Gives the letters of the chips their colour without touching the text. Answers how to take it back. */
export function colorChips(field: HTMLElement, chips: readonly TextChip[]): () => void {
  const colored = chips.map(({ start, end, isActive }) => {
    const highlight = highlightOf(NAMES[isActive ? 1 : 0])
    const range = rangeOf(field, start, end)
    highlight.add(range)
    return () => void highlight.delete(range)
  })
  return () => {
    for (const remove of colored) remove()
  }
}
