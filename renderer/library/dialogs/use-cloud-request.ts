import { useState } from 'react'
import type { IpcResult } from '../../../common/result'
import { useGuardedAction } from '../../ui/kit/guarded-action'
import { useToast } from '../../ui/toast/toast'

/** For changes of the drive, one at a time. */
export function useCloudRequest() {
  const { toastError } = useToast()
  const { runGuarded } = useGuardedAction()
  const [busy, setBusy] = useState(false)
  /** Answers the data, or tells the user what went wrong. */
  const ask = <Data>(call: () => Promise<IpcResult<Data>>): Promise<Data | undefined> =>
    runGuarded(async () => {
      setBusy(true)
      try {
        const answer = await call()
        if (answer.ok) return answer.data
        toastError(answer.error)
      } catch (failure) {
        toastError(failure)
      } finally {
        setBusy(false)
      }
      return undefined
    })
  return { busy, ask }
}
