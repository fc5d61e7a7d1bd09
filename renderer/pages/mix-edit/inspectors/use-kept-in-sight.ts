import { useLayoutEffect, useRef } from 'react'

/** Keeps one child of a scrolling list in sight, whenever another one is marked. */
export function useKeptInSight<List extends HTMLElement>(markedId: string | undefined, selector: string) {
  const list = useRef<List>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each child that is marked
  useLayoutEffect(() => {
    const marked = list.current?.querySelector<HTMLElement>(selector)
    if (!list.current || !marked) return
    // Not `scrollIntoView`, which would also move the sliding panes around the list.
    const top = marked.offsetTop - list.current.offsetTop
    const { scrollTop, clientHeight } = list.current
    if (top < scrollTop) list.current.scrollTop = top
    else if (top + marked.offsetHeight > scrollTop + clientHeight)
      list.current.scrollTop = top + marked.offsetHeight - clientHeight
  }, [markedId, selector])
  return list
}
