import { useCallback, useEffect, useRef, useState } from 'react'
import type { Bridge } from '../../../bridge/objects'
import { runBeforeQuitHooks } from '../../shell/before-quit'

export type CloseState = 'closed' | 'asking' | 'saving'

const bridgeApi = () => (window as Partial<Bridge>).api

/**
 * The page's side of closing the window: the user's word where one is asked for, then the hooks of pages with unsaved
 * work, then the answer, with which the window goes.
 */
export function useCloseRequest() {
  const [state, setState] = useState<CloseState>('closed')
  const saving = useRef(false)

  const saveAndLeave = useCallback(async () => {
    if (saving.current) return
    saving.current = true
    setState((current) => (current === 'asking' ? 'saving' : current))
    await runBeforeQuitHooks()
    saving.current = false
    bridgeApi()?.respondClose?.(true)
  }, [])

  const stay = useCallback(() => {
    if (saving.current) return
    setState('closed')
    bridgeApi()?.respondClose?.(false)
  }, [])

  useEffect(
    () =>
      bridgeApi()?.onCloseRequest?.(({ ask }) => {
        if (ask) setState((current) => (current === 'closed' ? 'asking' : current))
        bridgeApi()?.closeDialogShown?.()
        if (!ask) void saveAndLeave()
      }),
    [saveAndLeave],
  )
  return { state, stay, saveAndLeave }
}
