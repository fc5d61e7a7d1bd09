import { useCallback, useEffect, useRef, useState } from 'react'
import type { Bridge } from '../../../bridge/objects'
import { runBeforeQuitHooks } from '../../shell/before-quit'

/** Kept and lost: the last work could not be saved, and the user decides again, knowing what becomes of it. */
export type CloseState = 'closed' | 'asking' | 'saving' | 'kept' | 'lost'

const bridgeApi = () => (window as Partial<Bridge>).api

/**
 * The page's side of closing the window: the user's word where one is asked for, then the hooks of pages with unsaved
 * work, then the answer, with which the window goes.
 */
export function useCloseRequest() {
  const [state, setState] = useState<CloseState>('closed')
  const saving = useRef(false)
  /** Nobody is asked any more. */
  const unasked = useRef(false)

  const saveAndLeave = useCallback(async () => {
    if (saving.current) return
    saving.current = true
    setState((current) => (current === 'closed' ? current : 'saving'))
    const fate = await runBeforeQuitHooks()
    saving.current = false
    if (fate === 'saved' || unasked.current) bridgeApi()?.respondClose?.(true)
    else setState(fate)
  }, [])

  const leave = useCallback(() => {
    if (state === 'kept' || state === 'lost') bridgeApi()?.respondClose?.(true)
    else void saveAndLeave()
  }, [state, saveAndLeave])

  const stay = useCallback(() => {
    if (saving.current) return
    setState('closed')
    bridgeApi()?.respondClose?.(false)
  }, [])

  useEffect(
    () =>
      bridgeApi()?.onCloseRequest?.(({ ask }) => {
        unasked.current = !ask
        if (ask) setState((current) => (current === 'closed' ? 'asking' : current))
        bridgeApi()?.closeDialogShown?.()
        if (!ask) void saveAndLeave()
      }),
    [saveAndLeave],
  )
  return { state, stay, leave }
}
