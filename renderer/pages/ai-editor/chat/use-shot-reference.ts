/*
 * Ties the ticked shots to the words that name them in the draft. Ticking rewrites the reference
 * in the text, while undo in the text brings back the ticks that belong to it. An empty reference
 * in the session means the two are not tied, and then ticking leaves the text alone.
 */
import { type RefObject, useCallback, useEffect, useRef } from 'react'
import { useStore } from '../../../ui/store'
import type { ChipTextFieldHandle } from '../../../ui/text-chips/chip-text-field'
import type { EditorSession, ShotSet } from '../editor-session'
import { batchRewriteTemplate, findReference, findRequestChips, referenceOf, referenceText } from './batch-rewrite'

const ALL = Number.POSITIVE_INFINITY

/** Keeps the ticked shots and what the message says about them together, also through undo. */
export function useShotReference(
  session: EditorSession,
  field: RefObject<ChipTextFieldHandle | null>,
  shotNames: readonly string[],
) {
  const reference = useStore(session, (state) => state.reference)
  // Remembers which ticks each reference stood for, as the text alone does not give back the
  // indices.
  const written = useRef(new Map<string, ShotSet>())

  const tick = (ticked: ShotSet) => {
    const next = referenceOf(shotNames, ticked)
    const { draft, reference: last } = session.state
    const named = findReference(draft, last)
    // Both sides of the change are stored and the session is updated before the text is, so write
    // already finds the new reference in it.
    written.current.set(last, session.state.ticked).set(next, ticked)
    session.set({ ticked, ...(last && { reference: next }) })
    if (!named) return
    // Replacing text may move the focus into the field; a checkbox that had it gets it back.
    const focused = document.activeElement
    field.current?.replaceText(named.start, named.end, referenceText(next))
    if (focused instanceof HTMLInputElement) focused.focus()
  }

  const insertTemplate = () => {
    const next = referenceOf(shotNames, session.state.ticked)
    session.set({ reference: next })
    field.current?.replaceText(0, ALL, batchRewriteTemplate(next))
  }

  // If "#分镜1、分镜3▼" turns back into "#全部分镜▼", the current reference is no longer found, the earlier
  // one is, and its ticks return with it.
  const write = (draft: string) => {
    const { reference: last } = session.state
    const undone = findReference(draft, last)
      ? undefined
      : [...written.current].find(([earlier]) => findReference(draft, earlier))
    session.set({ draft, ...(undone && { reference: undone[0], ticked: undone[1] }) })
  }

  // A shot was renamed or added. The message changes by itself, while somebody may be typing elsewhere.
  const ticked = useStore(session, (state) => state.ticked)
  const current = referenceOf(shotNames, ticked)
  // With 分镜3 renamed to 结尾, "#分镜2、分镜3▼" becomes "#分镜2、结尾▼". If the user has deleted the reference
  // from the text, just the session's copy is renewed.
  useEffect(() => {
    const { draft, reference: last } = session.state
    if (!last || last === current) return
    const named = findReference(draft, last)
    const renamed = named && draft.slice(0, named.start) + referenceText(current) + draft.slice(named.end)
    session.set({ reference: current, ...(renamed && { draft: renamed }) })
  }, [session, current])

  const findChips = useCallback((text: string) => findRequestChips(text, reference), [reference])
  return { ticked, tick, insertTemplate, write, findChips }
}
