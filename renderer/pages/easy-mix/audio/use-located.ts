import { type RefObject, useCallback, useEffect, useRef, useState } from 'react'

const LOCATED_MS = 1600

/** The row that a chip has led to: marked for a moment, and brought into view as soon as it is listed. */
export function useLocated(list: RefObject<HTMLElement | null>, attribute: string, rows: unknown) {
  const [located, setLocated] = useState<string>()
  const timer = useRef(0)
  useEffect(() => () => clearTimeout(timer.current), [])
  const locate = useCallback((id: string) => {
    setLocated(id)
    clearTimeout(timer.current)
    timer.current = window.setTimeout(() => setLocated((current) => (current === id ? undefined : current)), LOCATED_MS)
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the row may be listed only with the next answer
  useEffect(() => {
    if (located === undefined) return
    const row = list.current?.querySelector(`[${attribute}="${CSS.escape(located)}"]`)
    row?.scrollIntoView({ block: 'start', behavior: 'smooth' })
  }, [located, list, attribute, rows])
  return { located, locate }
}
