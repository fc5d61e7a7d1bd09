import { useCallback, useMemo, useState } from 'react'

/** While a cut is chosen: what the head of the table offers. */
export interface SplitChrome {
  confirming: boolean
  canConfirm: boolean
  onRestore: () => void
  onConfirm: () => void
}

export interface CompareTarget {
  shotId: string
  /** The material shown first. */
  localId?: string
}

/** The shot that is open in the compare panel, in place of the table's rows. */
export function useCompare() {
  const [target, setTarget] = useState<CompareTarget>()
  const [chrome, setChrome] = useState<SplitChrome | null>(null)
  const open = useCallback((shotId: string, localId?: string) => setTarget({ shotId, localId }), [])
  const close = useCallback(() => {
    setTarget(undefined)
    setChrome(null)
  }, [])
  return useMemo(() => ({ target, chrome, open, close, setChrome }), [target, chrome, open, close])
}

export type Compare = ReturnType<typeof useCompare>
