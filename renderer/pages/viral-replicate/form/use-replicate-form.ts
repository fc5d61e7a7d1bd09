import { useContext, useEffect, useMemo } from 'react'
import { AuthContext } from '../../../account/auth-provider'
import { registerBeforeQuitHook } from '../../../shell/before-quit'
import { openReplicateForm, type ReplicateForm } from './replicate-form'

/** The form of whoever is logged in; it outlives the page. */
export function useReplicateForm(): ReplicateForm {
  const userId = useContext(AuthContext)?.session?.userId ?? 0
  const form = useMemo(() => openReplicateForm(userId), [userId])
  useEffect(() => {
    const unregister = registerBeforeQuitHook(form.keep)
    return () => {
      unregister()
      form.keep()
    }
  }, [form])
  return form
}
