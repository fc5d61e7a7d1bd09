import { useCallback, useState } from 'react'
import { formatAppErrorMessage } from '../../common/errors'
import { useGuardedAction } from '../ui/kit/guarded-action'
import { useToast } from '../ui/toast/toast'

/** Answers whether the change was made. The user has been told so by then, or why not. */
export type Submit = (
  change: () => Promise<unknown>,
  doneMessage?: string,
  describe?: (failure: string) => string,
) => Promise<boolean>

/** One change at a time. */
export function useSubmit(): { busy: boolean; submit: Submit } {
  const { toast } = useToast()
  const { runGuarded } = useGuardedAction()
  const [busy, setBusy] = useState(false)
  const submit = useCallback<Submit>(
    async (change, doneMessage, describe = (failure) => failure) => {
      const done = await runGuarded(async () => {
        setBusy(true)
        try {
          await change()
          if (doneMessage) toast(doneMessage, { tone: 'success' })
          return true
        } catch (failure) {
          toast(describe(formatAppErrorMessage(failure)), { tone: 'error' })
          return false
        } finally {
          setBusy(false)
        }
      })
      return done === true
    },
    [runGuarded, toast],
  )
  return { busy, submit }
}
