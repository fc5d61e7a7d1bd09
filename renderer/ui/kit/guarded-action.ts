import { useCallback, useMemo, useRef } from 'react'
import { useToast } from '../toast/toast'

export const DUPLICATE_CLICK_MESSAGE = '请勿重复点击'

/** Refuses a second start while an action of the same component still runs. */
export function useGuardedAction(message = DUPLICATE_CLICK_MESSAGE) {
  const { toast } = useToast()
  const busy = useRef(false)
  const runGuarded = useCallback(
    async <Result>(action: () => Result | Promise<Result>): Promise<Result | undefined> => {
      if (busy.current) {
        toast(message)
        return undefined
      }
      busy.current = true
      try {
        return await action()
      } finally {
        busy.current = false
      }
    },
    [message, toast],
  )
  return useMemo(
    () => ({ runGuarded, tryRunGuarded: (action: () => unknown): void => void runGuarded(action) }),
    [runGuarded],
  )
}
